#pragma once

#include "editors/effects/palette/PaletteList.h"

/** The palette's single controls, under headers that fold. */
class ComponentsTab final : public PaletteList
{
public:
    ComponentsTab();
    ~ComponentsTab() override;

private:
    class CollapsibleCategoryHeader;
    class DraggableComponentItem;
    struct Category;

    void layOutEntries() override;

    juce::OwnedArray<Category> categories;
};
