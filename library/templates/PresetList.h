#pragma once

#include "model/IDs.h"
#include "model/instrument/DefaultTrees.h"

struct PropertyValue
{
    juce::Identifier name;
    juce::var value;
};

inline void setProperties (juce::ValueTree node, std::initializer_list<PropertyValue> properties)
{
    for (const auto& property : properties)
        node.setProperty (property.name, property.value, nullptr);
}

/** Puts these presets in place of an instrument's, and selects the first one. */
void replacePresets (juce::ValueTree instrument, const std::vector<juce::ValueTree>& presets);
