#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

#include <cmath>
#include <vector>

/** A colour from 0 to 1 a channel, alpha not multiplied in. */
struct Ink
{
    float red = 0, green = 0, blue = 0, alpha = 1;

    Ink withAlpha (float newAlpha) const    { return { red, green, blue, newAlpha }; }
    Ink lit (float factor) const            { return { red * factor, green * factor, blue * factor, alpha }; }
};

inline Ink ink (juce::uint32 rgb, float alpha = 1.0f)
{
    return { (float) ((rgb >> 16) & 255) / 255.0f, (float) ((rgb >> 8) & 255) / 255.0f, (float) (rgb & 255) / 255.0f, alpha };
}

inline Ink mix (Ink a, Ink b, float amount)
{
    const auto t = juce::jlimit (0.0f, 1.0f, amount);
    return { a.red + (b.red - a.red) * t, a.green + (b.green - a.green) * t, a.blue + (b.blue - a.blue) * t,
             a.alpha + (b.alpha - a.alpha) * t };
}

inline float smooth (float from, float to, float value)
{
    const auto t = juce::jlimit (0.0f, 1.0f, (value - from) / (to - from));
    return t * t * (3.0f - 2.0f * t);
}

//==============================================================================
/*  Shapes: the distance of a point from the edge, negative inside. Angles are clockwise from the top. */

inline float getAngle (float x, float y)    { return std::atan2 (x, -y); }

inline auto circle (float cx, float cy, float radius)
{
    return [=] (float x, float y) { return std::hypot (x - cx, y - cy) - radius; };
}

inline auto ring (float cx, float cy, float radius, float halfWidth)
{
    return [=] (float x, float y) { return std::abs (std::hypot (x - cx, y - cy) - radius) - halfWidth; };
}

inline auto line (float x1, float y1, float x2, float y2, float halfWidth)
{
    return [=] (float x, float y)
    {
        const auto dx = x2 - x1, dy = y2 - y1;
        const auto t = juce::jlimit (0.0f, 1.0f, ((x - x1) * dx + (y - y1) * dy) / juce::jmax (1.0e-6f, dx * dx + dy * dy));
        return std::hypot (x - x1 - dx * t, y - y1 - dy * t) - halfWidth;
    };
}

inline auto arc (float cx, float cy, float radius, float halfWidth, float from, float to)
{
    return [=] (float x, float y)
    {
        const auto angle = getAngle (x - cx, y - cy);

        if (angle >= from && angle <= to)
            return std::abs (std::hypot (x - cx, y - cy) - radius) - halfWidth;

        const auto toEnd = [&] (float end) { return std::hypot (x - cx - radius * std::sin (end), y - cy + radius * std::cos (end)); };
        return juce::jmin (toEnd (from), toEnd (to)) - halfWidth;
    };
}

inline auto box (juce::Rectangle<float> area, float corner)
{
    return [=] (float x, float y)
    {
        const auto dx = std::abs (x - area.getCentreX()) - area.getWidth() / 2 + corner;
        const auto dy = std::abs (y - area.getCentreY()) - area.getHeight() / 2 + corner;
        return std::hypot (juce::jmax (dx, 0.0f), juce::jmax (dy, 0.0f)) + juce::jmin (juce::jmax (dx, dy), 0.0f) - corner;
    };
}

template <typename First, typename Second>
auto inside (First first, Second second)    { return [=] (float x, float y) { return juce::jmax (first (x, y), second (x, y)); }; }

template <typename Shape>
auto outline (Shape shape, float halfWidth) { return [=] (float x, float y) { return std::abs (shape (x, y)) - halfWidth; }; }

//==============================================================================
/** Paints shapes with a colour for each point, in floats, so that light and shadow stay smooth. */
class Painter
{
public:
    Painter (int widthToUse, int heightToUse)
        : width (widthToUse), height (heightToUse), pixels ((size_t) (width * height), Ink { 0, 0, 0, 0 })
    {
    }

    /** colour is an Ink or a function of x and y. Softness is the width of the edge: 1 is crisp, more makes shadows and glows. */
    template <typename Shape, typename Colour>
    void fill (Shape shape, Colour colour, float softness = 1.3f)
    {
        for (int row = 0; row < height; ++row)
        {
            for (int column = 0; column < width; ++column)
            {
                const auto x = (float) column + 0.5f, y = (float) row + 0.5f;
                const auto coverage = smooth (0.5f, -0.5f, shape (x, y) / softness);

                if (coverage > 0.0f)
                {
                    if constexpr (std::is_same_v<Colour, Ink>)
                        blend (column, row, colour, coverage);
                    else
                        blend (column, row, colour (x, y), coverage);
                }
            }
        }
    }

    void write (const juce::String& text, const juce::Font& font, float centreX, float centreY, Ink colour)
    {
        juce::Image mask (juce::Image::ARGB, width, height, true);

        {
            juce::Graphics g (mask);
            g.setColour (juce::Colours::white);
            g.setFont (font);
            g.drawText (text, juce::Rectangle<float> (200.0f, 60.0f).withCentre ({ centreX, centreY }),
                        juce::Justification::centred, false);
        }

        const juce::Image::BitmapData data (mask, juce::Image::BitmapData::readOnly);

        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x)
                blend (x, y, colour, data.getPixelColour (x, y).getFloatAlpha());
    }

    /** Half a step of noise hides the bands of slow gradients. */
    void drawInto (juce::Image& image, int left, int top, bool withNoise = false) const
    {
        juce::Image::BitmapData data (image, left, top, width, height, juce::Image::BitmapData::writeOnly);
        juce::Random random (1);

        for (int y = 0; y < height; ++y)
        {
            for (int x = 0; x < width; ++x)
            {
                const auto& p = pixels[(size_t) (y * width + x)];
                const auto noise = withNoise ? random.nextFloat() + random.nextFloat() - 1.0f : 0.0f;
                const auto toByte = [noise] (float value)
                {
                    return (juce::uint8) juce::jlimit (0, 255, juce::roundToInt (value * 255.0f + noise));
                };

                const auto isTranslucent = p.alpha > 0.0f && p.alpha < 0.999f;
                const auto alpha = isTranslucent ? toByte (p.alpha) : (juce::uint8) juce::roundToInt (p.alpha * 255.0f);
                data.setPixelColour (x, y, juce::Colour (toByte (p.red), toByte (p.green), toByte (p.blue), alpha));
            }
        }
    }

    juce::Image getImage (juce::Image::PixelFormat format = juce::Image::ARGB) const
    {
        juce::Image image (format, width, height, true);
        drawInto (image, 0, 0, format == juce::Image::RGB);
        return image;
    }

private:
    void blend (int x, int y, Ink colour, float coverage)
    {
        auto& under = pixels[(size_t) (y * width + x)];
        const auto a = juce::jlimit (0.0f, 1.0f, colour.alpha * coverage);
        const auto alpha = a + under.alpha * (1.0f - a);

        if (alpha <= 0.0f)
            return;

        const auto over = [&] (float top, float bottom) { return (top * a + bottom * under.alpha * (1.0f - a)) / alpha; };
        under = { over (colour.red, under.red), over (colour.green, under.green), over (colour.blue, under.blue), alpha };
    }

    int width, height;
    std::vector<Ink> pixels;
};
