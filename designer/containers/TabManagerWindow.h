#pragma once

#include "widgets/dialogs/ContainerDialog.h"

/** Adds, removes, names and colours the tabs of a tabbed container, undoably. To be shown modally. */
class TabManagerWindow final : public ContainerDialog
{
public:
    explicit TabManagerWindow (const juce::ValueTree& tabbedContainerNode);
};
