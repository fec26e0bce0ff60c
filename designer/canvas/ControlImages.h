#pragma once

/** The pictures that the project carries for its controls. */
class ControlImages
{
public:
    explicit ControlImages (juce::ValueTree gui) : guiState (std::move (gui)) {}

    /** After controls were removed: drops their pictures that nothing else uses. */
    void dropUnused (const std::vector<juce::ValueTree>& removedNodes);

    /** For a control that an undo or the clipboard has brought back. */
    void restore (const juce::ValueTree& returnedNode);

    /** Every knob, fader, button, image and pad with the old picture gets the new one, as one undo step. */
    void replaceEverywhere (const juce::String& oldName, const juce::String& newPath);

private:
    juce::ValueTree guiState;
    std::map<juce::String, juce::ValueTree> dropped; // by name: maybe the only copy, when the file is on another computer
};
