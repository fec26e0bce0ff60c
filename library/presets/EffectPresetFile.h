#pragma once

/** The properties of a preset that an effect preset file (".fxpreset") carries, in the file's order. */
const std::vector<juce::Identifier>& getEffectPresetIDs();

/** Writes those of them that the preset has. When false comes back, a file that was there is as it was. */
bool saveEffectPreset (const juce::ValueTree& preset, const juce::File&);
