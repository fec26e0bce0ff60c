#pragma once

#include "editors/effects/palette/PaletteList.h"

/** The palette's ready sets of controls. */
class ModulesTab final : public PaletteList
{
public:
    ModulesTab();
    ~ModulesTab() override;

private:
    class ModuleListItem;

    void layOutEntries() override;

    juce::OwnedArray<ModuleListItem> entries;
};
