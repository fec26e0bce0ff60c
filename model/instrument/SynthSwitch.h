#pragma once

#include "model/IDs.h"

/** The user's switch, wherever it stands. Switched on, the synthesiser plays alone: hybrid mode ends. */
inline void switchSynthesiser (juce::ValueTree preset, bool isOn, juce::UndoManager* undoManager)
{
    preset.setProperty (IDs::synthEnabled, isOn, undoManager);

    if (isOn && preset[IDs::toggleHybridMode])
        preset.setProperty (IDs::toggleHybridMode, false, undoManager);
}
