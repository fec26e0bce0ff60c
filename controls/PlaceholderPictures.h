#pragma once

/** What controls show in place of pictures that can't be found. */
namespace PlaceholderPictures
{
    juce::Image createButtonFace (juce::Colour, const juce::String& text);
    juce::Image createCheckbox (juce::Colour accent, bool ticked);
    juce::Image createMeter (juce::Colour);

    /** 32 frames, from a short green bar to a long red one. */
    juce::Image createVUMeterStrip (int frameHeight);
}
