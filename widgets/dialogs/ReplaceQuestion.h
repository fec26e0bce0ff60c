#pragma once

#include "widgets/dialogs/AlertBox.h"

/** Asks before a file that exists is written over; any other goes ahead at once. */
inline void askBeforeReplacing (AlertBox& box, const juce::File& file, std::function<void()> onAgreed)
{
    if (! file.exists())
        onAgreed();
    else
        box.confirm ("File already exists", "There's already a file called: " + file.getFullPathName() + "\n\nDo you want to replace it?",
                     juce::MessageBoxIconType::WarningIcon, "Replace", std::move (onAgreed));
}
