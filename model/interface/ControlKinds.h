#pragma once

#include <juce_data_structures/juce_data_structures.h>

enum class ControlType
{
    knob, fader, button, label, dropDown, meter, vuMeter, keyboard, drumPad, midiMeter, vendorButton,
    analyzer, tabbedContainer, visualEQ, browser, staticImage, led, panelContainer
};

/** Two properties of a control that name one picture: its entry under IMAGES, and the file it came from. */
struct ImageProperties
{
    juce::Identifier name, path;
};

/** What code that walks an interface needs to know of a kind of control. */
struct ControlKind
{
    ControlType type;
    juce::Identifier nodeType;
    std::vector<juce::Identifier> otherNodeTypes; // older projects use them
    int guiType;                        // 0: the kind has none
    juce::Identifier indexProperty;     // position among the controls of its kind
    juce::String layerName;             // a new control's own layer; all but visualEQ and browser get a number behind it
    juce::String displayName;
    std::vector<ImageProperties> images;

    bool matches (const juce::Identifier& anyNodeType) const noexcept
    {
        return anyNodeType == nodeType || std::find (otherNodeTypes.begin(), otherNodeTypes.end(), anyNodeType) != otherNodeTypes.end();
    }
};

/** Every kind once, in the order of ControlType. */
const std::vector<ControlKind>& getControlKinds();

const ControlKind& getControlKind (ControlType);

/** Null for a node that is no control. Takes the older forms of a node type too. */
const ControlKind* findControlKind (const juce::Identifier& nodeType);
inline const ControlKind* findControlKind (const juce::ValueTree& node)    { return findControlKind (node.getType()); }

/** Every pair that may name a picture, the interface's own background first. */
const std::vector<ImageProperties>& getAllImageProperties();
