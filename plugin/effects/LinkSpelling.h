#pragma once

#include <juce_core/juce_core.h>

/** The property of the parameter that a control's link id means, in any spelling that designers use. Ids that mean none
    stay as they are. */
juce::String resolveLinkSpelling (const juce::String& linkID);
