#pragma once

#include <juce_graphics/juce_graphics.h>

namespace ColorUtil
{
    /** Recolours the image in place: its light and dark follow a ramp from black through the tint to white, its alpha stays.
        hue and saturation go from 0 to 100, lightness from -100 (black) to 100 (white). The pixels change for everyone
        who shares them: call duplicateIfShared() first where that matters.
    */
    void applyHueSaturation (juce::Image* image, float hue, float saturation, float lightness);

    /** A stored colour: a number, also as the decimal text that a project file makes of it, or hexadecimal text. */
    juce::Colour read (const juce::var& stored, juce::Colour colourWhenNothingIsStored);

    /** For properties that hold a colour as a number: text that read() can't take for hexadecimal, however small that is. */
    juce::String toStoredNumber (juce::Colour);

    /** t from -1 (low) through 0 (mid) to 1 (high). */
    juce::Colour blend3 (const juce::Colour& low, const juce::Colour& mid, const juce::Colour& high, float t);
}
