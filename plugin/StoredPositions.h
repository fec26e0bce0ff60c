#pragma once

/** Where controls stood, kept with a preset under their link ids: all that is known of a link that names no setting. */
namespace StoredPositions
{
    void store (juce::ValueTree preset, const juce::String& linkID, float position);
    std::optional<float> find (const juce::ValueTree& preset, const juce::String& linkID);
}
