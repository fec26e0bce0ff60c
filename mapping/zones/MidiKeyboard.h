#pragma once

/** The keys below the zone map. Marks the root note of the selected sample and reports right clicks. */
class MidiKeyboard final : public juce::MidiKeyboardComponent
{
public:
    using MidiKeyboardComponent::MidiKeyboardComponent;

    /** Keys that it holds would sound on for ever. */
    ~MidiKeyboard() override    { clearKeyMappings(); }

    /** -1 for none. */
    void setRootNote (int note);
    int getRootNote() const noexcept    { return rootNote; }

    std::function<void (int note)> rightClickOnMidiNote;

private:
    bool mouseDownOnKey (int note, const juce::MouseEvent&) override;
    void drawWhiteNote (int note, juce::Graphics&, juce::Rectangle<float>, bool isDown, bool isOver,
                        juce::Colour line, juce::Colour text) override;
    void drawBlackNote (int note, juce::Graphics&, juce::Rectangle<float>, bool isDown, bool isOver, juce::Colour fill) override;

    int rootNote = -1;
};
