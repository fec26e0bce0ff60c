#include "controls/ColorUtil.h"

#include <array>

namespace
{
    juce::Colour blend (juce::Colour from, juce::Colour to, float amount)
    {
        const auto mix = [amount] (float a, float b) { return a * (1.0f - amount) + b * amount; };

        return juce::Colour::fromFloatRGBA (mix (from.getFloatRed(),   to.getFloatRed()),
                                            mix (from.getFloatGreen(), to.getFloatGreen()),
                                            mix (from.getFloatBlue(),  to.getFloatBlue()),
                                            mix (from.getFloatAlpha(), to.getFloatAlpha()));
    }

    juce::Colour getRampColour (juce::Colour tint, float lightness, float brightness)
    {
        const auto black = juce::Colours::black, white = juce::Colours::white;

        if (lightness <= -1.0f)  return black;
        if (lightness >= 1.0f)   return white;

        const auto position = lightness >= 0.0f ? (brightness - 1.0f) * 2.0f * (1.0f - lightness) + 1.0f
                                                : brightness * 2.0f * (lightness + 1.0f) - 1.0f;

        return ColorUtil::blend3 (black, tint, white, position);
    }
}

juce::Colour ColorUtil::read (const juce::var& stored, juce::Colour colourWhenNothingIsStored)
{
    const auto text = stored.toString();

    if (text.isEmpty())
        return colourWhenNothingIsStored;

    const auto isNumber = ! stored.isString()
                       || (text.length() > 8 && text.containsOnly ("0123456789")); // eight digits hold any hexadecimal colour
    return isNumber ? juce::Colour ((juce::uint32) (juce::int64) stored) : juce::Colour::fromString (text);
}

juce::String ColorUtil::toStoredNumber (juce::Colour colour)    { return juce::String (colour.getARGB()).paddedLeft ('0', 10); }

juce::Colour ColorUtil::blend3 (const juce::Colour& low, const juce::Colour& mid, const juce::Colour& high, float t)
{
    if (t < 0.0f)  return blend (low, mid, t + 1.0f);
    if (t > 0.0f)  return blend (mid, high, t);

    return mid;
}

void ColorUtil::applyHueSaturation (juce::Image* image, float hue, float saturation, float lightness)
{
    if (image == nullptr || image->getWidth() < 1 || image->getHeight() < 1)
        return;

    const auto tint = blend (juce::Colour::fromRGB (128, 128, 128),
                             juce::Colour::fromHSV (hue / 100.0f, 1.0f, 1.0f, 1.0f), saturation / 100.0f);

    // A pixel's brightness is its largest channel, so there are only 256 colours to work out.
    std::array<juce::Colour, 256> ramp;

    for (size_t i = 0; i < ramp.size(); ++i)
        ramp[i] = getRampColour (tint, lightness / 100.0f, (float) i / 255.0f);

    juce::Image::BitmapData pixels (*image, juce::Image::BitmapData::readWrite);

    for (int y = 0; y < pixels.height; ++y)
    {
        for (int x = 0; x < pixels.width; ++x)
        {
            const auto old = pixels.getPixelColour (x, y);
            const auto brightness = juce::jmax (old.getRed(), old.getGreen(), old.getBlue());
            pixels.setPixelColour (x, y, ramp[brightness].withAlpha (old.getAlpha()));
        }
    }
}
