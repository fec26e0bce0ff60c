#include "resources/generator/Pen.h"
#include "resources/generator/TemplatePictures.h"

namespace
{
    using juce::Colour;

    const Colour textOnLight (0xff071014);

    Colour getAccent (bool isEffect)    { return Colour (isEffect ? 0xffff8a3d : 0xff2ee8c7); }

    juce::Path createArc (juce::Point<float> centre, float fromAngle, float toAngle)
    {
        constexpr float radius = 45.76f;
        juce::Path arc;
        arc.addCentredArc (centre.x, centre.y, radius, radius, 0.0f, fromAngle, toAngle, true);
        return arc;
    }
}

juce::Image drawKnobFilmstrip (bool isEffect)
{
    constexpr int size = 128, numFrames = 101;
    constexpr float startAngle = juce::degreesToRadians (224.0f), sweep = juce::degreesToRadians (268.0f);
    const auto accent = getAccent (isEffect), secondAccent = Colour (isEffect ? 0xffff4f72 : 0xff68a4ff);
    const juce::Point<float> centre (64.0f, 64.0f);
    Pen pen (size, size * numFrames);

    for (int frame = 0; frame < numFrames; ++frame, pen.g.setOrigin (0, size))
    {
        const auto angle = startAngle + sweep * (float) frame / (numFrames - 1);

        pen.disc ({ 12, 17, 104, 104 }, Pen::black (0.34f));
        pen.disc ({ 12, 12, 104, 104 }, Pen::down (Colour (0xff2a3138), 12, Colour (0xff080b0f), 116));
        pen.ring ({ 14, 14, 100, 100 }, 2.0f, Pen::white (0.13f));
        pen.curve (createArc (centre, startAngle, startAngle + sweep), 5.0f, Pen::white (0.08f));

        if (frame > 0)
            pen.curve (createArc (centre, startAngle, angle), 5.5f, Pen::across (accent, 12, secondAccent, 116));

        pen.line ({ centre, centre.getPointOnCircumference (32.24f, angle) }, 3.0f, Pen::white (0.88f));
        pen.disc ({ 57, 57, 14, 14 }, Pen::black (0.5f));
        pen.disc ({ 60.5f, 60.5f, 7, 7 }, accent.withAlpha (0.95f));
    }

    return pen.image;
}

juce::Image drawFaderThumb (bool isEffect)
{
    Pen pen (92, 138);
    pen.fill ({ 15, 25, 62, 102 }, 14.0f, Pen::black (0.38f));
    pen.fill ({ 15, 18, 62, 102 }, 14.0f, Pen::down (Colour (0xff353b42), 18, Colour (0xff11161b), 120));
    pen.outline ({ 17, 20, 58, 98 }, 12.0f, 2.0f, getAccent (isEffect).withAlpha (0.78f));
    pen.line ({ 29, 69, 63, 69 }, 2.0f, Pen::white (0.72f));
    return pen.image;
}

juce::Image drawVuFilmstrip (bool isEffect)
{
    constexpr int frameHeight = 128, numFrames = 64;
    Pen pen (256, frameHeight * numFrames);

    for (int frame = 0; frame < numFrames; ++frame, pen.g.setOrigin (0, frameHeight))
    {
        const auto level = (float) frame / (numFrames - 1);
        const Pen::Area track (26, 46, 204, 36), bar = track.withWidth (track.getWidth() * level);
        const auto endColour = level > 0.82f ? Colour (0xffff3d5a) : getAccent (isEffect);

        pen.card ({ 8, 8, 240, 112 }, 12.0f, Colour (0xdd090c10), Pen::white (0.12f));
        pen.fill (track, 5.0f, Pen::white (0.08f));

        if (frame > 0)
            pen.fill (bar, 5.0f, Pen::across (Colour (0xff24d889), bar.getX(), endColour, bar.getRight()));
    }

    return pen.image;
}

juce::Image drawBrowserButtonImage (const juce::Typeface::Ptr& typeface, const juce::String& label, bool isLit, bool isEffect)
{
    const Colour accent (isEffect ? 0xffff8a3d : 0xff35f4cf), secondAccent (isEffect ? 0xffff4f72 : 0xff7aa7ff);
    Pen pen (260, 68, typeface);

    pen.fill ({ 3, 7, 254, 58 }, 14.0f, Pen::black (0.3f));
    pen.fill ({ 3, 4, 254, 58 }, 14.0f, isLit ? Pen::across (accent.withAlpha (0.92f), 3, secondAccent.withAlpha (0.92f), 257)
                                              : Pen::across (Colour (0xff151d24), 3, Colour (0xff0c1117), 257));
    pen.outline ({ 4, 5, 252, 56 }, 13.0f, 1.6f, isLit ? Pen::white (0.55f) : accent.withAlpha (0.36f));
    pen.write (label, { 22, 0, 216, 68 }, 25.0f, Pen::bold, isLit ? textOnLight.withAlpha (0.88f) : Pen::white (0.86f));

    juce::Path chevron;
    chevron.startNewSubPath (226, 25);
    chevron.lineTo (238, 34);
    chevron.lineTo (226, 43);
    pen.curve (chevron, 2.4f, (isLit ? textOnLight : accent).withAlpha (0.7f));
    return pen.image;
}

juce::Image drawPanelToggleButtonImage (const juce::Typeface::Ptr& typeface, const juce::String& label, Colour accent, bool isLit)
{
    Pen pen (176, 46, typeface);

    pen.fill ({ 2, 5, 172, 38 }, 10.0f, Pen::black (0.34f));
    pen.fill ({ 2, 3, 172, 38 }, 10.0f, isLit ? Pen::across (accent.withAlpha (0.86f), 2, accent.brighter (0.24f).withAlpha (0.82f), 174)
                                              : Pen::across (Colour (0xff161f28), 2, Colour (0xff0a0f15), 174));
    pen.outline ({ 2.5f, 3.5f, 171, 37 }, 9.0f, 1.2f, isLit ? Pen::white (0.42f) : accent.withAlpha (0.36f));
    pen.write (label, { 14, 0, 148, 46 }, 21.0f, Pen::bold, isLit ? textOnLight.withAlpha (0.9f) : Pen::white (0.84f),
               juce::Justification::centred);
    return pen.image;
}
