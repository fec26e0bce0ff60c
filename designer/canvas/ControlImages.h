#pragma once

class GUIView;

/** The pictures that the project carries for its controls. */
class ControlImages
{
public:
    explicit ControlImages (GUIView& canvasToServe) : canvas (canvasToServe) {}

    /** After a control was removed: drops the pictures that no other one uses. */
    void dropUnused (const juce::ValueTree& removedNode);

    /** For a control that an undo brings back. */
    void restore (const juce::ValueTree& returnedNode);

    /** Every knob, fader, button, image and pad with the old picture gets the new one, as one undo step. */
    void replaceEverywhere (const juce::String& oldName, const juce::String& newPath);

private:
    GUIView& canvas;
    std::map<juce::String, juce::ValueTree> dropped; // by name: the only copy, when the file is not on this computer
};
