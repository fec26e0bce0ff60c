#pragma once

#include <juce_data_structures/juce_data_structures.h>

/** Slots number the layers of a preset, and the modules of each kind in a layer: 1, 2 and so on.

    One interface serves many presets, and each has layers and modules of its own. What a control is linked to in one preset
    is, in every other, whatever has the same slots there. So a layer or module keeps its slot while others beside it come,
    go and move, and a new one takes the first that is free.

    Until an edit would change that, none need be stored: those without one have the free slots in their order, and of two
    with the same the first keeps it. */
namespace Slots
{
    /** Of a LAYER or a module. */
    int get (const juce::ValueTree& node);

    /** The LAYER of a preset or the module of a layer that has this slot; invalid when there is none. */
    juce::ValueTree find (const juce::ValueTree& parent, const juce::Identifier& type, int slot);

    /** Call it before one of them goes or moves. Needs no undo: what is stored is what counted already. */
    void store (const juce::ValueTree& parent);

    /** Call it before a new node is added. Returns the node. */
    juce::ValueTree take (const juce::ValueTree& parent, juce::ValueTree newNode);
}
