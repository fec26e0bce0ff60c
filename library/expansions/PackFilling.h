#pragma once

#include "library/expansions/Expansion.h"

// These write copies into a pack, with the files they name; the trees handed in stay as they are. Message thread.

/** Each preset replaces the pack's file of its name. Of several with one name, the later ones get a number. */
void addPresetsToPack (const Expansion&, const std::vector<juce::ValueTree>& presets);

void addSkinToPack (const Expansion&, const juce::ValueTree& gui);
