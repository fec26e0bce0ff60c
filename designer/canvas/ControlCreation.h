#pragma once

#include "model/interface/ControlKinds.h"

class GUIView;

/** What the user can add to an interface, in the order of the canvas's menu. */
enum class NewControl
{
    knob, fader, button, checkbox, dropDown, label, meter, expansionBrowser, presetBrowser, vuMeter, analyzer, keyboard, drumPad,
    midiMeter, vendorButton, staticImage, visualEQ, tabbedContainer, panelContainer, led,
    numKinds
};

/** Puts new controls on the canvas. All of it can be undone. */
class ControlCreation
{
public:
    explicit ControlCreation (GUIView& canvasToFill) : canvas (canvasToFill) {}

    /** Adds a control on a layer of its own, in front of all others, and returns its node. Opens no transaction. */
    juce::ValueTree create (NewControl, int x, int y);

    /** The same for a node that its builder has just made. Without a name its layer is called after its kind. */
    void add (juce::ValueTree newNode, const juce::String& layerName);

    /** Adds copies of controls in the same way and selects them; they keep their places among each other. */
    void addCopies (const std::vector<juce::ValueTree>& copies);

    /** Puts a copy of each beside it, on a layer of its own, as one undo step, and selects the copies. A container's members
        that are among them go into its copy. */
    void duplicate (const std::vector<juce::ValueTree>& controls);

private:
    /** A layer of its own for each, the last one's in front. */
    void giveLayers (const std::vector<juce::ValueTree>& copies, const juce::String& endOfNames);
    void placeBeside (const std::vector<juce::ValueTree>& controls, std::vector<juce::ValueTree>& copies) const;
    void addCopy (juce::ValueTree copy);

    GUIView& canvas;
};
