#pragma once

#include "library/expansions/Expansion.h"

// These write copies into a pack, with the files they name; the trees handed in stay as they are. Message thread.
// False when a file could not be written; the others are written all the same.

/** Each preset replaces the pack's file of its name. Of several with one name, the later ones get a number. */
bool addPresetsToPack (const Expansion&, const std::vector<juce::ValueTree>& presets);

bool addSkinToPack (const Expansion&, const juce::ValueTree& gui);
