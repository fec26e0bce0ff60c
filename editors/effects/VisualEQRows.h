#pragma once

/** The sections of the effect panel that edit a preset's Visual EQ. */
struct VisualEQSection
{
    juce::String title;
    juce::Array<juce::PropertyComponent*> rows; // for the caller to own
};

/** Completes the preset's Visual EQ state first. onPress gets the "veq:" link id of the row that is pressed. */
std::array<VisualEQSection, 3> createVisualEQSections (const juce::ValueTree& preset,
                                                       const std::function<void (const juce::String& linkID)>& onPress);
