#include "library/presets/PresetTrees.h"

bool isPresetState (const juce::ValueTree& node)
{
    const auto type = node.getType().toString();
    return type.equalsIgnoreCase ("PRESET") || type.equalsIgnoreCase ("FX_PRESET");
}

juce::ValueTree getPresetChild (const juce::ValueTree& parent, int index)
{
    for (const auto& child : parent)
        if (isPresetState (child) && index-- == 0)
            return child;

    return {};
}

juce::ValueTree findPresetIn (const juce::ValueTree& root)
{
    return isPresetState (root) ? root : getPresetChild (root, 0);
}
