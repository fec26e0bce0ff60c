#pragma once

#include "widgets/dialogs/ContainerDialog.h"

/** Edits the look of a panel. Shows itself; what it changes can't be undone. */
class ContainerManagerWindow final : public ContainerDialog
{
public:
    explicit ContainerManagerWindow (const juce::ValueTree& panelNode);
};
