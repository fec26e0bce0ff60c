#include "resources/generator/Pictures.h"
#include "resources/generator/Painter.h"

namespace
{
    constexpr auto pi = juce::MathConstants<float>::pi;

    const auto accent = ink (0x35f4cf);
    const auto black = ink (0x000000);
    const auto white = ink (0xffffff);

    /** Light from above: the colour at the top of the span, the other at its bottom. */
    auto fromTop (float top, float bottom, Ink first, Ink last)
    {
        return [=] (float, float y) { return mix (first, last, (y - top) / (bottom - top)); };
    }

    /** A lamp behind glass; the light spills over when it is on. */
    void addLamp (Painter& painter, float cx, float cy, float radius, bool on)
    {
        painter.fill (circle (cx, cy, radius + 4.0f), fromTop (cy - radius, cy + radius, ink (0x0a0d0f), ink (0x4b555c)));
        painter.fill (circle (cx, cy, radius + 2.0f), ink (0x0b0f11));

        if (on)
        {
            painter.fill (circle (cx, cy, radius), [=] (float x, float y)
            {
                return mix (ink (0xd9fff6), accent.lit (0.82f), std::hypot (x - cx, y - cy + radius * 0.2f) / radius);
            });

            painter.fill (circle (cx, cy, radius + 6.0f), accent.withAlpha (0.42f), radius * 1.6f);
        }
        else
        {
            painter.fill (circle (cx, cy, radius), fromTop (cy - radius, cy + radius, ink (0x1a2327), ink (0x2c393e)));
        }

        painter.fill (inside (circle (cx, cy, radius - 1.5f), circle (cx, cy - radius * 0.95f, radius * 1.05f)),
                      fromTop (cy - radius, cy, white.withAlpha (on ? 0.45f : 0.20f), white.withAlpha (0.0f)));
    }

    Painter drawKnob (float value)
    {
        constexpr auto c = 64.0f, sweep = 0.75f * pi;
        const auto angle = -sweep + 2.0f * sweep * value;
        Painter painter (128, 128);

        // The track around the knob, lit up to the value
        painter.fill (arc (c, c + 1.0f, 56.0f, 3.2f, -sweep, sweep), white.withAlpha (0.10f));
        painter.fill (arc (c, c, 56.0f, 3.2f, -sweep, sweep), ink (0x0c1114));

        if (value > 0.0f)
        {
            painter.fill (arc (c, c, 56.0f, 3.0f, -sweep, angle), accent.withAlpha (0.40f), 9.0f);
            painter.fill (arc (c, c, 56.0f, 1.9f, -sweep, angle), [=] (float x, float y)
            {
                return mix (ink (0x2aa9d8), accent, (getAngle (x - c, y - c) + sweep) / (2.0f * sweep));
            });
        }

        // Body with its ribbed grip, then the brushed cap
        painter.fill (circle (c, c + 7.0f, 43.0f), black.withAlpha (0.62f), 15.0f);
        painter.fill (circle (c, c, 45.0f), ink (0x07090a));
        painter.fill (circle (c, c, 44.0f), [=] (float x, float y)
        {
            const auto rib = 0.86f + 0.14f * std::cos (36.0f * (getAngle (x - c, y - c) - angle));
            return mix (ink (0x6b767e), ink (0x15191c), (y - c + 44.0f) / 80.0f).lit (rib);
        });

        painter.fill (circle (c, c, 37.5f), fromTop (c - 37.0f, c + 37.0f, ink (0xa3aeb5), ink (0x2a3136)));
        painter.fill (circle (c, c, 35.8f), [=] (float x, float y)
        {
            const auto around = getAngle (x - c, y - c);
            const auto streak = std::pow (std::abs (std::cos (around - 0.55f)), 7.0f)
                                + 0.45f * std::pow (std::abs (std::cos (around + 0.95f)), 9.0f);
            const auto metal = mix (ink (0x434d54), ink (0x262c30), (y - c + 36.0f) / 72.0f);
            return mix (metal, ink (0x9aa7ae), 0.42f * streak * smooth (0.0f, 26.0f, std::hypot (x - c, y - c)));
        });

        // Pointer
        const auto along = [=] (float radius) { return juce::Point<float> (c + radius * std::sin (angle), c - radius * std::cos (angle)); };
        const auto from = along (15.0f), to = along (30.5f);
        painter.fill (line (from.x, from.y + 1.0f, to.x, to.y + 1.0f, 3.6f), black.withAlpha (0.55f), 2.5f);
        painter.fill (line (from.x, from.y, to.x, to.y, 2.7f), ink (0xf4fbfb));
        painter.fill (line (from.x, from.y, to.x, to.y, 3.0f), accent.withAlpha (0.25f), 7.0f);
        return painter;
    }

    Painter drawVUMeter (const Painter& face, float value)
    {
        constexpr auto pivotX = 128.0f, pivotY = 214.0f;
        const auto angle = (-0.5f + value) * 1.62f;
        const auto dial = box ({ 10.0f, 66.0f, 236.0f, 124.0f }, 9.0f);
        const auto tipX = pivotX + 122.0f * std::sin (angle), tipY = pivotY - 122.0f * std::cos (angle);

        auto painter = face;
        painter.fill (inside (line (pivotX + 3.0f, pivotY + 5.0f, tipX + 3.0f, tipY + 5.0f, 1.6f), dial), black.withAlpha (0.5f), 4.0f);
        painter.fill (inside (line (pivotX, pivotY, tipX, tipY, 1.4f), dial), ink (0xff6a4d));
        painter.fill (inside (circle (pivotX, pivotY, 36.0f), dial), fromTop (178.0f, 190.0f, ink (0x3a444a), ink (0x1a2023)));
        painter.fill (inside (ring (pivotX, pivotY, 36.0f, 0.8f), dial), white.withAlpha (0.22f));

        // Glass
        painter.fill (inside (dial, circle (60.0f, -40.0f, 170.0f)),
                      fromTop (66.0f, 130.0f, white.withAlpha (0.10f), white.withAlpha (0.02f)));
        return painter;
    }
}

juce::Image drawKnobStrip()
{
    constexpr auto numFrames = 101;
    juce::Image strip (juce::Image::ARGB, 128, 128 * numFrames, true);

    for (int i = 0; i < numFrames; ++i)
        drawKnob ((float) i / (float) (numFrames - 1)).drawInto (strip, 0, 128 * i);

    return strip;
}

juce::Image drawFaderCap()
{
    Painter painter (84, 93);
    const juce::Rectangle<float> cap (9.0f, 5.0f, 66.0f, 78.0f);
    const auto middle = cap.getCentreY();

    painter.fill (box (cap.translated (0.0f, 5.0f), 9.0f), black.withAlpha (0.65f), 9.0f);
    painter.fill (box (cap.expanded (1.0f), 9.0f), ink (0x080a0b));
    painter.fill (box (cap, 8.0f), [=] (float x, float y)
    {
        // Both ends slope down to a hollow where the finger rests
        const auto t = (y - cap.getY()) / cap.getHeight();
        const auto side = 1.0f - 0.30f * std::pow (std::abs (x - cap.getCentreX()) / 33.0f, 4.0f);

        if (t < 0.22f)  return mix (ink (0x8d99a1), ink (0x59646b), t / 0.22f).lit (side);
        if (t < 0.50f)  return mix (ink (0x262d31), ink (0x3d464c), (t - 0.22f) / 0.28f).lit (side);
        if (t < 0.78f)  return mix (ink (0x3d464c), ink (0x6a757c), (t - 0.50f) / 0.28f).lit (side);
        return mix (ink (0x394147), ink (0x1d2225), (t - 0.78f) / 0.22f).lit (side);
    });

    for (const auto offset : { -15.0f, -10.0f, 10.0f, 15.0f })
    {
        painter.fill (line (17.0f, middle + offset, 67.0f, middle + offset, 0.9f), black.withAlpha (0.45f));
        painter.fill (line (17.0f, middle + offset + 1.6f, 67.0f, middle + offset + 1.6f, 0.5f), white.withAlpha (0.14f));
    }

    painter.fill (line (12.0f, middle, 72.0f, middle, 2.6f), black.withAlpha (0.55f));
    painter.fill (line (13.0f, middle, 71.0f, middle, 1.7f), accent);
    painter.fill (line (13.0f, middle, 71.0f, middle, 2.0f), accent.withAlpha (0.30f), 9.0f);
    painter.fill (inside (box (cap, 8.0f), outline (box (cap, 8.0f), 1.2f)),
                  fromTop (cap.getY(), cap.getBottom(), white.withAlpha (0.42f), white.withAlpha (0.04f)));
    return painter.getImage();
}

juce::Image drawButton (bool on)
{
    Painter painter (132, 132);
    const juce::Rectangle<float> well (6.0f, 4.0f, 120.0f, 120.0f);
    const auto cap = well.reduced (5.0f).translated (0.0f, on ? 1.5f : 0.0f);

    painter.fill (box (well.translated (0.0f, 2.0f), 25.0f), white.withAlpha (0.10f));
    painter.fill (box (well, 25.0f), ink (0x07090a));

    if (on)
        painter.fill (outline (box (well.reduced (3.0f), 22.0f), 1.5f), accent.withAlpha (0.75f), 5.0f);
    else
        painter.fill (box (cap.translated (0.0f, 3.0f), 20.0f), black.withAlpha (0.8f), 6.0f);

    painter.fill (box (cap, 20.0f), on ? fromTop (cap.getY(), cap.getBottom(), ink (0x2d363b), ink (0x3b464c))
                                       : fromTop (cap.getY(), cap.getBottom(), ink (0x55616a), ink (0x262d31)));
    painter.fill (box (cap.reduced (5.0f), 16.0f), on ? fromTop (cap.getY(), cap.getBottom(), ink (0x272f33), ink (0x333d42))
                                                      : fromTop (cap.getY(), cap.getBottom(), ink (0x434d54), ink (0x2d353a)));
    painter.fill (inside (box (cap, 20.0f), outline (box (cap, 20.0f), 1.4f)),
                  fromTop (cap.getY(), cap.getBottom(), white.withAlpha (on ? 0.12f : 0.38f), white.withAlpha (0.03f)));

    addLamp (painter, cap.getCentreX(), cap.getCentreY(), 19.0f, on);
    return painter.getImage();
}

juce::Image drawCheckbox (bool on)
{
    Painter painter (84, 84);
    const juce::Rectangle<float> well (8.0f, 7.0f, 68.0f, 68.0f);

    painter.fill (box (well.translated (0.0f, 2.0f), 15.0f), white.withAlpha (0.12f));
    painter.fill (box (well, 15.0f), fromTop (7.0f, 75.0f, ink (0x3d474d), ink (0x6a767e)));

    if (! on)
    {
        painter.fill (box (well.reduced (4.0f), 11.0f), fromTop (11.0f, 71.0f, ink (0x0d1113), ink (0x1d2428)));
        return painter.getImage();
    }

    painter.fill (box (well, 15.0f), accent.withAlpha (0.45f), 14.0f);
    painter.fill (box (well.reduced (3.0f), 12.0f), fromTop (10.0f, 72.0f, ink (0x5cffe0), ink (0x17b99b)));

    const auto stroke = [] (float x, float y)
    {
        return juce::jmin (line (25.0f, 42.0f, 37.0f, 54.0f, 4.6f) (x, y),
                           line (37.0f, 54.0f, 60.0f, 29.0f, 4.6f) (x, y));
    };
    painter.fill ([&] (float x, float y) { return stroke (x, y - 2.0f); }, white.withAlpha (0.35f), 2.0f);
    painter.fill (stroke, ink (0x06231d));
    return painter.getImage();
}

juce::Image drawMeter (bool on)
{
    constexpr auto numSegments = 22;
    Painter painter (48, 192);

    painter.fill (box ({ 1.0f, 1.0f, 46.0f, 190.0f }, 7.0f), fromTop (0.0f, 192.0f, ink (0x2b3338), ink (0x4d585f)));
    painter.fill (box ({ 3.0f, 3.0f, 42.0f, 186.0f }, 5.5f), ink (0x090c0e));

    for (int i = 0; i < numSegments; ++i)
    {
        const auto level = ((float) i + 0.5f) / (float) numSegments;
        const auto colour = level > 0.83f ? ink (0xff4b4b) : level > 0.66f ? ink (0xffc23d) : mix (ink (0x1fd39a), ink (0x7df25a), level);
        const juce::Rectangle<float> segment (9.0f, 178.0f - 8.0f * (float) i, 30.0f, 6.0f);

        if (on)
        {
            painter.fill (box (segment, 1.5f), colour.withAlpha (0.35f), 9.0f);
            painter.fill (box (segment, 1.5f), [=] (float x, float)
            {
                return mix (mix (colour, white, 0.35f), colour, std::abs (x - 24.0f) / 13.0f);
            });
        }
        else
        {
            painter.fill (box (segment, 1.5f), mix (ink (0x161c1f), colour, 0.13f));
        }
    }

    return painter.getImage();
}

juce::Image drawVUMeterStrip (const juce::Typeface::Ptr& typeface)
{
    constexpr auto numFrames = 48;

    // The control cuts the clear rows above and below away, which leaves a picture of 256 x 144.
    Painter face (256, 256);
    face.fill (box ({ 0.0f, 56.0f, 256.0f, 144.0f }, 16.0f), fromTop (56.0f, 200.0f, ink (0x5b666d), ink (0x1b2023)));
    face.fill (box ({ 2.0f, 58.0f, 252.0f, 140.0f }, 14.0f), fromTop (56.0f, 200.0f, ink (0x2e363b), ink (0x22282c)));
    face.fill (box ({ 8.5f, 64.5f, 239.0f, 127.0f }, 10.0f), fromTop (64.0f, 192.0f, ink (0x050607), ink (0x566168)));
    face.fill (box ({ 10.0f, 66.0f, 236.0f, 124.0f }, 9.0f), [] (float x, float y)
    {
        return mix (ink (0x2c3d42), ink (0x0d1316), std::hypot (x - 128.0f, (y - 190.0f) * 1.3f) / 165.0f);
    });

    constexpr auto centreX = 128.0f, centreY = 214.0f, radius = 112.0f;
    const auto angleFor = [] (float decibels) { return ((decibels + 60.0f) / 72.0f - 0.5f) * 1.62f; };
    const auto font = juce::Font (juce::FontOptions (typeface)).withHeight (15.0f);

    face.fill (arc (centreX, centreY, radius, 0.9f, angleFor (-60.0f), angleFor (0.0f)), ink (0xb9c8cd));
    face.fill (arc (centreX, centreY, radius + 2.0f, 2.8f, angleFor (0.0f), angleFor (12.0f)), ink (0xff5147));

    for (int decibels = -60; decibels <= 12; decibels += 6)
    {
        const auto angle = angleFor ((float) decibels);
        const auto isLong = decibels % 12 == 0;
        const auto end = radius + (isLong ? 9.0f : 5.0f);
        const auto colour = decibels < 0 ? ink (0xd5e2e6) : ink (0xff7a70);

        face.fill (line (centreX + radius * std::sin (angle), centreY - radius * std::cos (angle),
                         centreX + end * std::sin (angle), centreY - end * std::cos (angle), isLong ? 1.1f : 0.7f), colour);

        if (decibels % 24 == 0 || decibels == 12)
            face.write (juce::String (std::abs (decibels)), font, centreX + 127.0f * std::sin (angle),
                        centreY - 127.0f * std::cos (angle) - 1.0f, colour);
    }

    face.write ("dB", font.withHeight (17.0f), centreX, 152.0f, ink (0x8fa3aa));

    juce::Image strip (juce::Image::ARGB, 256, 256 * numFrames, true);

    for (int i = 0; i < numFrames; ++i)
        drawVUMeter (face, (float) i / (float) (numFrames - 1)).drawInto (strip, 0, 256 * i);

    return strip;
}

juce::Image drawDrumPad (bool inGreyTones)
{
    constexpr auto size = 204;
    juce::Image pads (juce::Image::ARGB, 2 * size, size, true);

    for (const auto hit : { false, true })
    {
        Painter painter (size, size);
        const juce::Rectangle<float> frame (5.0f, 4.0f, 194.0f, 194.0f);
        const auto pad = frame.reduced (9.0f);

        const auto shape = box (pad, 18.0f);

        if (hit)
            painter.fill (outline (box (frame.reduced (5.0f), 21.0f), 2.0f),
                          (inGreyTones ? ink (0xaaaaaa) : accent).withAlpha (0.9f), 7.0f);

        painter.fill ([=] (float x, float y) { return juce::jmax (box (frame, 25.0f) (x, y), 1.0f - shape (x, y)); },
                      ink (0x090b0c, hit ? 0.35f : 1.0f));

        if (inGreyTones)
        {
            // The control's tint follows the brightness, its hue too: only two thirds of white give the user's own colour.
            // So light and shadow come from what shows through.
            painter.fill (shape, [=] (float x, float y)
            {
                const auto down = (y - pad.getY()) / pad.getHeight();
                const auto rim = smooth (8.0f, 0.0f, -shape (x, y));
                const auto fromCentre = std::hypot (x - pad.getCentreX(), y - pad.getCentreY()) / 120.0f;
                return ink (0xaaaaaa, hit ? 1.0f - 0.22f * fromCentre - 0.2f * rim * down
                                          : 0.84f - 0.20f * down - 0.08f * fromCentre + rim * (0.16f - 0.45f * down));
            });
        }
        else
        {
            painter.fill (shape, [=] (float x, float y)
            {
                const auto fromCentre = std::hypot (x - pad.getCentreX(), y - pad.getCentreY()) / 115.0f;
                return hit ? mix (mix (accent, white, 0.15f), ink (0x1a9f88), fromCentre)
                           : mix (ink (0x4c575e), ink (0x2b3236), 0.7f * (y - pad.getY()) / pad.getHeight() + 0.3f * fromCentre);
            });

            painter.fill (inside (shape, outline (shape, 5.0f)),
                          fromTop (pad.getY(), pad.getBottom(), white.withAlpha (hit ? 0.10f : 0.22f),
                                   black.withAlpha (hit ? 0.15f : 0.45f)),
                          7.0f);
            painter.fill (inside (shape, outline (shape, 1.2f)),
                          fromTop (pad.getY(), pad.getBottom(), white.withAlpha (0.45f), black.withAlpha (0.4f)));
        }

        painter.drawInto (pads, hit ? size : 0, 0, true);
    }

    return pads;
}

juce::Image drawPlate()
{
    Painter painter (600, 600);
    const juce::Rectangle<float> plate (6.0f, 5.0f, 588.0f, 584.0f);

    painter.fill (box (plate.translated (0.0f, 4.0f), 18.0f), black.withAlpha (0.55f), 10.0f);
    painter.fill (box (plate, 18.0f), fromTop (5.0f, 589.0f, ink (0x56626a), ink (0x1f262a)));
    painter.fill (box (plate.reduced (2.0f), 16.0f), [] (float x, float y)
    {
        return mix (ink (0x2c353a), ink (0x171d20), 0.75f * y / 600.0f + 0.25f * std::abs (x - 300.0f) / 300.0f);
    });

    return painter.getImage();
}

juce::Image drawBackground()
{
    constexpr auto width = 1000, height = 600;
    Painter painter (width, height);

    painter.fill ([] (float, float) { return -10.0f; }, [] (float x, float y)
    {
        const auto across = x / (float) width - 0.5f, down = y / (float) height;
        const auto light = std::exp (-6.0f * (across * across + 0.9f * down * down));
        const auto corner = std::exp (-9.0f * ((across - 0.55f) * (across - 0.55f) + (down - 1.05f) * (down - 1.05f)));
        const auto weave = 0.985f + 0.015f * (float) ((((int) x / 2) + ((int) y / 2)) % 2);

        const auto base = mix (ink (0x1d252a), ink (0x0c1013), down);
        return mix (mix (base, ink (0x33424a), 0.75f * light), ink (0x14584f), 0.35f * corner).lit (weave);
    });

    painter.fill (line (0.0f, 0.5f, (float) width, 0.5f, 0.5f), white.withAlpha (0.16f));
    painter.fill (line (0.0f, height - 1.0f, (float) width, height - 1.0f, 1.0f), black.withAlpha (0.5f));
    return painter.getImage (juce::Image::RGB);
}

juce::Image drawEQShowcaseBackground()
{
    constexpr auto width = 1180, height = 680;
    Painter painter (width, height);

    painter.fill ([] (float, float) { return -10.0f; }, [] (float x, float y)
    {
        const auto glowAt = [=] (float centreX, float centreY, float size)
        {
            const auto right = x - centreX, down = y - centreY;
            return std::exp (-(right * right + down * down) / (size * size));
        };

        auto colour = mix (ink (0x10161b), ink (0x080a0d), y / (float) height);
        colour = mix (colour, ink (0x1f6f74), 0.34f * glowAt (260.0f, 250.0f, 330.0f));
        return mix (colour, ink (0x6a3f8f), 0.26f * glowAt (920.0f, 330.0f, 340.0f));
    });

    const auto xFor = [] (float hertz) { return (float) width * std::log (hertz / 20.0f) / std::log (1000.0f); };

    for (const auto decade : { 10.0f, 100.0f, 1000.0f, 10000.0f })
        for (int step = 1; step < 10; ++step)
            if (const auto x = xFor (decade * (float) step); x > 0.0f && x < (float) width)
                painter.fill (line (x, 0.0f, x, (float) height, 0.5f), white.withAlpha (step == 1 ? 0.075f : 0.028f));

    for (int y = 40; y < height; y += 60)
        painter.fill (line (0.0f, (float) y, (float) width, (float) y, 0.5f), white.withAlpha (y == 340 ? 0.085f : 0.03f));

    // Three bells over one another, and the curve that they add up to
    struct Bell { float centre, gain, octaves; Ink colour; };
    const Bell bells[] { { 110.0f, 130.0f, 1.3f, ink (0x35f4cf) },
                         { 900.0f, -90.0f, 1.0f, ink (0x7aa7ff) },
                         { 5200.0f, 165.0f, 1.5f, ink (0xcf8cff) } };

    const auto rise = [&] (const Bell& bell, float x)
    {
        const auto octaves = (x - xFor (bell.centre)) / (float) width * std::log2 (1000.0f) / bell.octaves;
        return bell.gain * std::exp (-octaves * octaves);
    };

    const auto curve = [] (auto heightAt, float halfWidth)
    {
        return [=] (float x, float y)
        {
            const auto slope = (heightAt (x + 1.0f) - heightAt (x - 1.0f)) / 2.0f;
            return std::abs (y - 340.0f + heightAt (x)) / std::sqrt (1.0f + slope * slope) - halfWidth;
        };
    };

    for (const auto& bell : bells)
    {
        const auto heightAt = [&] (float x) { return rise (bell, x); };

        const auto area = [&] (float x, float y)
        {
            const auto top = 340.0f - heightAt (x);
            return juce::jmax (juce::jmin (top, 340.0f) - y, y - juce::jmax (top, 340.0f));
        };

        painter.fill (area, [&] (float, float y) { return bell.colour.withAlpha (0.16f * std::abs (y - 340.0f) / std::abs (bell.gain)); });
        painter.fill (curve (heightAt, 0.6f), bell.colour.withAlpha (0.35f));
    }

    const auto sum = [&] (float x) { return rise (bells[0], x) + rise (bells[1], x) + rise (bells[2], x); };
    painter.fill (curve (sum, 4.0f), accent.withAlpha (0.20f), 22.0f);
    painter.fill (curve (sum, 1.1f), ink (0xd8fff6, 0.75f));
    return painter.getImage (juce::Image::RGB);
}
