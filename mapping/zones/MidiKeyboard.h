#pragma once

#include "controls/RKeyboard.h"

/** The keys below the zone map. Marks the root note of the selected sample and reports right clicks. */
class MidiKeyboard final : public RKeyboard
{
public:
    using RKeyboard::RKeyboard;

    /** -1 for none. */
    void setRootNote (int note);
    int getRootNote() const noexcept    { return rootNote; }

    std::function<void (int note)> rightClickOnMidiNote;

private:
    void paintOverChildren (juce::Graphics&) override;
    juce::String getWhiteNoteText (int) override    { return {}; } // a name is wider than its key
    void mouseWheelMove (const juce::MouseEvent&, const juce::MouseWheelDetails&) override;
    bool mouseDownOnKey (int note, const juce::MouseEvent&) override;
    void drawWhiteNote (int note, juce::Graphics&, juce::Rectangle<float>, bool isDown, bool isOver,
                        juce::Colour line, juce::Colour text) override;
    void drawBlackNote (int note, juce::Graphics&, juce::Rectangle<float>, bool isDown, bool isOver, juce::Colour fill) override;

    int rootNote = -1;
};
