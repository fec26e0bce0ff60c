#pragma once

/** PRESET or FX_PRESET, in any letter case. */
bool isPresetState (const juce::ValueTree& node);

/** The preset at this position among the children that are presets; an invalid tree when there are too few. */
juce::ValueTree getPresetChild (const juce::ValueTree& parent, int index);

/** The preset in the tree of a preset file: its root, or else the first preset right below. Invalid when it holds none. */
juce::ValueTree findPresetIn (const juce::ValueTree& root);
