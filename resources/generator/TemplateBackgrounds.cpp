#include "resources/generator/Pen.h"
#include "resources/generator/TemplatePictures.h"

#include <span>

namespace
{
    using juce::Colour;

    enum Accent { first, second, third, none };

    struct Card
    {
        Pen::Area area;
        juce::uint8 opacity;
        Accent edge;
        float edgeAlpha;
        const char* title = nullptr;
        const char* subtitle = nullptr;
    };

    const Card effectCards[]
    {
        { {  36, 126, 406, 226 }, 0x8d, first,  0.12f, "DYNAMICS ENGINE", "compressor / transient / gate" },
        { { 462, 126, 246, 226 }, 0x8a, third,  0.12f, "SATURATION",      "drive and tone contour" },
        { { 728, 126, 414, 226 }, 0x90, second, 0.13f, "LIBRARY",         "preset and expansion browsing" },
        { {  36, 374, 514, 172 }, 0x86, second, 0.11f, "EQUALIZER",       "low / mid / high" },
        { { 570, 374, 362, 172 }, 0x86, first,  0.11f, "AMBIENCE",        "wide spaces and repeats" },
        { { 952, 374, 190, 248 }, 0x9a, none,   0.10f },
        { {  36, 562, 896,  60 }, 0x78, none,   0.09f }
    };

    // The synthesiser's panels lie on these, and bring their own titles.
    const Card synthCards[]
    {
        { {  42, 156, 208, 280 }, 0x8d, first,  0.13f },
        { { 266, 156, 208, 132 }, 0x8a, first,  0.12f },
        { { 492, 156, 208, 132 }, 0x8a, second, 0.12f },
        { { 718, 156, 208, 132 }, 0x8a, third,  0.12f },
        { { 944, 156, 194, 280 }, 0x90, second, 0.13f },
        { { 266, 304, 434, 132 }, 0x86, third,  0.11f },
        { { 718, 304, 208, 132 }, 0x86, first,  0.11f },
        { {  42, 452, 208, 132 }, 0x86, second, 0.11f },
        { { 266, 452, 208, 132 }, 0x86, third,  0.11f },
        { { 492, 452, 208, 132 }, 0x86, first,  0.11f },
        { { 718, 452, 208, 132 }, 0x86, second, 0.11f },
        { { 944, 452, 194, 208 }, 0x9a, none,   0.10f },
        { {  42, 596, 884,  64 }, 0x78, none,   0.09f }
    };

    struct Style
    {
        juce::uint32 accents[4], top, bottom;
        std::span<const Card> cards;

        Colour operator[] (int accent) const    { return Colour (accents[accent]); }
    };

    const Style synthStyle  { { 0xff35f4cf, 0xff7aa7ff, 0xffcf8cff, 0xffffffff }, 0xff10151b, 0xff071c1e, synthCards };
    const Style effectStyle { { 0xffff8a3d, 0xffff4f72, 0xffb06cff, 0xffffffff }, 0xff16181b, 0xff231614, effectCards };

    void drawSectionTitle (Pen& pen, Pen::Area area, const juce::String& title, const juce::String& subtitle, Colour accent)
    {
        pen.fill (area.removeFromLeft (4), 2.0f, accent.withAlpha (0.78f));
        area.removeFromLeft (12);
        pen.write (title, area.removeFromTop (18), 14.0f, Pen::bold, Pen::white (0.9f));
        pen.write (subtitle, area.removeFromTop (16), 10.5f, Pen::plain, Pen::white (0.45f));
    }

    void drawWave (Pen& pen, Pen::Area area, int firstStep, juce::Colour colour)
    {
        constexpr int numSteps = 80;
        const auto getPoint = [&] (int step)
        {
            return area.getRelativePoint ((float) step / numSteps, 0.5f + 0.5f * std::sin (0.22f * (float) (firstStep + step)));
        };

        juce::Path wave;
        wave.startNewSubPath (getPoint (0));

        for (int step = 1; step <= numSteps; ++step)
            wave.lineTo (getPoint (step));

        pen.curve (wave, 1.8f, colour);
    }

    /** The thumb of a fader is all that its control draws. */
    void drawFaderTrack (Pen& pen, Pen::Area fader, Colour accent)
    {
        const auto travel = fader.reduced (0.0f, fader.getHeight() / 10.0f);

        for (const auto place : { 0.0f, 0.25f, 0.5f, 0.75f, 1.0f })
            pen.fill (Pen::Area (0.6f * fader.getWidth(), 1.0f).withCentre (travel.getRelativePoint (0.5f, place)),
                      0.0f, Pen::white (0.14f));

        pen.card (travel.withSizeKeepingCentre (5.0f, travel.getHeight() + 6.0f), 2.5f, Pen::black (1.0f), accent.withAlpha (0.35f));
    }

    /** The interface's labels name the layers and the chips. */
    void drawLayerRows (Pen& pen)
    {
        for (int row = 0; row < 3; ++row)
        {
            const auto top = 194.0f + 52.0f * (float) row;

            pen.fill ({ 58, top, 176, 44 }, 9.0f, Pen::white (0.065f));
            pen.write ("LAYER " + juce::String (row + 1), { 72, top + 4, 64, 18 }, 11.0f, Pen::bold, Pen::white (0.62f));
            drawWave (pen, { 140, top + 8, 80, 10 }, 11 * row, synthStyle[row].withAlpha (0.78f));
            drawWave (pen, Pen::Area (964, 290, 154, 110).reduced (0.0f, 16.0f * (float) row), 5 * row, synthStyle[row].withAlpha (0.35f));
        }

        for (const auto y : { 368.0f, 400.0f })
        {
            pen.fill ({ 58, y, 84, 24 }, 8.0f, synthStyle[first].withAlpha (0.13f));
            pen.fill ({ 150, y, 84, 24 }, 8.0f, synthStyle[second].withAlpha (0.13f));
        }
    }
}

juce::Image drawTemplateBackground (const juce::Typeface::Ptr& typeface, bool isEffect)
{
    constexpr int width = 1180, height = 680, gridSize = 24;
    const auto& style = isEffect ? effectStyle : synthStyle;
    Pen pen (width, height, typeface);

    pen.fill ({ width, height }, 0.0f, Pen::down (Colour (style.top), 0, Colour (style.bottom), height));
    pen.disc ({ 910, -170, 360, 360 }, style[first].withAlpha (0.1f));
    pen.disc ({ -120, 480, 360, 240 }, style[second].withAlpha (0.08f));
    pen.g.setColour (Pen::white (0.032f));

    for (int x = 0; x < width; x += gridSize)
        pen.g.drawVerticalLine (x, 0, height);

    for (int y = 0; y < height; y += gridSize)
        pen.g.drawHorizontalLine (y, 0, width);

    pen.card ({ 28, 24, 1124, 82 }, 18.0f, Colour (0xc20a0d12), Pen::white (0.1f));

    for (const auto& card : style.cards)
    {
        pen.card (card.area, isEffect ? 16.0f : 5.0f, Colour (0xff0c1118).withAlpha (card.opacity),
                  style[card.edge].withAlpha (card.edgeAlpha));

        if (card.title != nullptr)
            drawSectionTitle (pen, card.area.reduced (22, 18).withHeight (38), card.title, card.subtitle, style[card.edge]);
    }

    if (isEffect)
        drawSectionTitle (pen, { 352, 392, 180, 38 }, "MODULATION", "chorus / phaser / delay", style[second]); // on the equaliser's card
    else
        drawLayerRows (pen);

    drawFaderTrack (pen, isEffect ? Pen::Area (1026, 404, 42, 176) : Pen::Area (1020, 458, 42, 146), style[first]);
    pen.line ({ 52, 108, 1128, 108 }, 1.0f, style[first].withAlpha (0.68f));
    return pen.image;
}

juce::Image drawFaderTrackImage()
{
    Pen pen (42, 166);
    drawFaderTrack (pen, pen.image.getBounds().toFloat(), effectStyle[first]);
    return pen.image;
}

juce::Image drawFlatPanel (const juce::Typeface::Ptr& typeface, const FlatPanel& panel)
{
    const Colour firstFill (panel.firstFill), accent (panel.accent);
    Pen pen (panel.width, panel.height, typeface);
    const auto whole = pen.image.getBounds().toFloat(), body = whole.reduced (0.5f);

    pen.fill (body.translated (0, 4), 10.0f, Pen::black (0.34f));
    pen.fill (body, 10.0f, juce::ColourGradient (firstFill, body.getTopLeft(), Colour (panel.secondFill), body.getBottomRight(), false));
    pen.fill (body.withHeight (34), 10.0f,
              Pen::across (accent.withAlpha (0.3f), body.getX(), Colour (0xff111820).withAlpha (0.72f), body.getRight()));
    pen.fill ({ 1, 24, whole.getWidth() - 2, 14 }, 0.0f, firstFill);
    pen.outline (whole.reduced (1), 9.0f, 1.3f, accent.withAlpha (0.45f));
    pen.fill ({ 14, 12, 24, 3 }, 1.5f, accent.withAlpha (0.7f));
    pen.write (panel.title, { 46, 7, whole.getWidth() - 64, 20 }, 13.0f, Pen::bold, Pen::white (0.86f));

    for (int i = 0; i < panel.numFaders; ++i)
        drawFaderTrack (pen, panel.firstFader.translated (64.0f * (float) i, 0.0f), accent);

    return pen.image;
}
