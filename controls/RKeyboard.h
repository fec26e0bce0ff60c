#pragma once

#include "controls/ViewTimer.h"

#include <bitset>

/** An on-screen keyboard that can cover the keys which play nothing with a colour. */
class RKeyboard : public juce::MidiKeyboardComponent,
                  private ViewTimer
{
public:
    /** The state must outlive the keyboard. */
    explicit RKeyboard (juce::MidiKeyboardState&);
    ~RKeyboard() override;

    /** With no note set, no key is covered. */
    void setPlayableNotes (const std::bitset<128>& notes, juce::Colour overlayOfOtherKeys);

    void mouseUp (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override;
    void drawWhiteNote (int midiNoteNumber, juce::Graphics&, juce::Rectangle<float> area, bool isDown, bool isOver,
                        juce::Colour lineColour, juce::Colour textColour) override;
    void drawBlackNote (int midiNoteNumber, juce::Graphics&, juce::Rectangle<float> area, bool isDown, bool isOver,
                        juce::Colour noteFillColour) override;

private:
    void timerCallback() override    { MidiKeyboardComponent::timerCallback(); }
    void coverUnplayable (int midiNoteNumber, juce::Graphics&, juce::Rectangle<float> area) const;

    std::bitset<128> playableNotes;
    juce::Colour overlayColour = juce::Colours::transparentBlack;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (RKeyboard)
};
