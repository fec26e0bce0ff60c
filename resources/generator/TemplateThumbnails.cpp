#include "resources/generator/Pen.h"
#include "resources/generator/TemplatePictures.h"

static void drawKnobDot (Pen& pen, Pen::Area area, float thickness, juce::Colour colour)
{
    pen.disc (area, Pen::black (0.4f));
    pen.ring (area.reduced (3.0f), thickness, colour);
}

juce::Image drawTemplateThumbnail (const juce::Typeface::Ptr& typeface, bool isEffect)
{
    using juce::Colour;
    const Colour accent (isEffect ? 0xffff8a3d : 0xff2ee8c7);
    Pen pen (640, 360, typeface);

    pen.fill ({ 640, 360 }, 0.0f,
              Pen::down (Colour (isEffect ? 0xff171b1c : 0xff121826), 0, Colour (isEffect ? 0xff211717 : 0xff071b1c), 360));
    pen.card ({ 18, 18, 604, 324 }, 16.0f, Colour (0x7710161d), accent.withAlpha (0.25f));
    pen.disc ({ 420, -90, 280, 280 }, accent.withAlpha (0.16f));
    pen.write (isEffect ? "VANTREL FX" : "VANTREL SYNTH", { 42, 42, 420, 52 }, 36.0f, Pen::bold, Pen::white (0.9f));
    pen.write (isEffect ? "Dynamics, tone, modulation, delay, reverb" : "Oscillators, FM, motion, arp, effects",
               { 44, 94, 500, 32 }, 17.0f, Pen::plain, Pen::white (0.9f));

    for (const auto y : { 168.0f, 240.0f })
        for (const auto x : { 58.0f, 146.0f, 234.0f, 322.0f, 410.0f })
            drawKnobDot (pen, { x, y, 44, 44 }, 2.0f, accent.withAlpha (0.8f));

    return pen.image;
}

juce::Image drawEqTemplateThumbnail (const juce::Typeface::Ptr& typeface)
{
    using juce::Colour;
    const Colour amber (0xffffb24a), cyan (0xff37d7ff);
    Pen pen (420, 240, typeface);

    pen.g.fillAll (Colour (0xff080a0d));
    pen.card ({ 14, 14, 392, 212 }, 12.0f, Colour (0xdd10151b), amber.withAlpha (0.24f));
    pen.card ({ 32, 64, 254, 96 }, 8.0f, Colour (0xff070a0e), cyan.withAlpha (0.28f));

    juce::Path response;
    response.startNewSubPath (44, 126);
    response.cubicTo (82, 112, 116, 140, 154, 104);
    response.cubicTo (202, 58, 226, 134, 278, 92);
    pen.curve (response, 2.6f, amber.withAlpha (0.9f));

    for (const auto& point : { Pen::Area (68, 114, 8, 8), Pen::Area (150, 100, 8, 8), Pen::Area (228, 104, 8, 8) })
        pen.disc (point, cyan.withAlpha (0.85f));

    for (int bar = 0; bar < 8; ++bar)
    {
        const auto height = 28.0f + 18.0f * std::sin (0.7f * (float) bar);
        pen.fill ({ 42.0f + 26.0f * (float) bar, 178.0f - height, 12, height }, 3.0f, amber.withAlpha (0.48f));
    }

    auto isAmber = false;

    for (const auto y : { 82.0f, 130.0f })
        for (const auto x : { 314.0f, 344.0f, 374.0f })
            drawKnobDot (pen, { x, y, 24, 24 }, 1.5f, ((isAmber = ! isAmber) ? amber : cyan).withAlpha (0.82f));

    pen.write ("VANTREL EQ", { 34, 28, 250, 32 }, 28.0f, Pen::bold, Pen::white (0.92f));
    return pen.image;
}
