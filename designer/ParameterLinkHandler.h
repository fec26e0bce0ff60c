#pragma once

#include <unordered_map>

/** Keeps the linked controls of an interface and the parameters of one preset alike, in both directions.

    A control that the user has just moved is left alone for a moment, so that it doesn't jump under the hand. Between two
    steps of its parameter it stays until the value changes elsewhere, else small moves would lead nowhere.
    While neither interface nor preset changes, this does nothing at all.
*/
class ParameterLinkHandler final : private juce::ValueTree::Listener,
                                   private juce::Timer
{
public:
    /** Listeners that are on the interface's handle already hear of a change before the preset does. */
    ParameterLinkHandler (juce::ValueTree& guiState, juce::ValueTree presetState);
    ~ParameterLinkHandler() override    { stop(); }

    /** Called with each value that a control should show, from 0 to 1. */
    std::function<void (const juce::ValueTree& controlNode, float value)> onValue;

    /** Called with each control that has a link, or had one: whether it does nothing in this preset. */
    std::function<void (const juce::ValueTree& controlNode, bool isIdle)> onIdle;

    void updateAllComponents()    { updateBelow (gui); }

    /** For good. The interface's handle may go now; this object may be within a call and has to stay until that is over. */
    void stop();

private:
    void timerCallback() override;
    // in either tree; only controls have a link or a value
    void valueTreePropertyChanged (juce::ValueTree&, const juce::Identifier&) override;
    void valueTreeChildAdded (juce::ValueTree&, juce::ValueTree&) override           { updateSoon(); }
    void valueTreeChildRemoved (juce::ValueTree&, juce::ValueTree&, int) override    { updateSoon(); }

    void updateSoon();
    void updateBelow (const juce::ValueTree& node);
    void updateComponentFromParameter (juce::ValueTree node);
    void updateParameterFromComponent (const juce::ValueTree& node);
    void setComponentValue (juce::ValueTree node, float value);
    bool wasJustMoved (const juce::ValueTree& node) const;

    juce::ValueTree* listenedTo;
    juce::ValueTree gui, preset;

    struct Move
    {
        juce::uint32 timeMs = 0;
        std::optional<float> value; // what the preset made of it
    };

    std::unordered_map<int, Move> lastMoves; // by compIndex
    bool isUpdating = false;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (ParameterLinkHandler)
};
