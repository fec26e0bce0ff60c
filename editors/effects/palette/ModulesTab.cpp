#include "editors/effects/palette/ModulesTab.h"

#include "editors/effects/palette/PaletteContents.h"

class ModulesTab::ModuleListItem final : public DragSource
{
public:
    explicit ModuleListItem (const FXModuleItem& itemToShow)
        : DragSource (itemToShow.name, itemToShow.createDragDescription()), item (itemToShow)
    {
    }

    void paint (juce::Graphics& g) override
    {
        g.setColour (isMouseOver() ? juce::Colour (55, 55, 60) : juce::Colour (42, 42, 47));
        g.fillRoundedRectangle (getLocalBounds().toFloat(), 5.0f);

        auto area = getLocalBounds().reduced (8, 5);
        g.setFont (juce::FontOptions (12.0f, juce::Font::bold));

        if (item.hasContainer)
        {
            const auto badge = area.removeFromRight (24).withSizeKeepingCentre (24, 24);
            g.setColour (juce::Colour (80, 140, 200));
            g.fillRoundedRectangle (badge.toFloat(), 4.0f);
            g.setColour (juce::Colours::white);
            g.drawText ("C", badge, juce::Justification::centred);
        }

        g.setColour (juce::Colours::white);
        g.drawText (item.name, area.removeFromTop (18), juce::Justification::centredLeft);
        g.setColour (juce::Colour (140, 140, 145));
        g.setFont (juce::FontOptions (10.0f));
        g.drawText (item.description, area.removeFromTop (15), juce::Justification::centredLeft);
        g.setColour (juce::Colour (100, 100, 105));
        g.setFont (9.0f);
        g.drawText (juce::String (item.components.size()) + " components", area, juce::Justification::centredLeft);
    }

    const FXModuleItem& item;
};

//==============================================================================
ModulesTab::ModulesTab() : PaletteList ("Search modules...")
{
    for (const auto& item : getFXModuleItems())
        content.addAndMakeVisible (entries.add (new ModuleListItem (item)));
}

ModulesTab::~ModulesTab() = default;

void ModulesTab::layOutEntries()
{
    int y = 4;

    for (auto* entry : entries)
        stack (*entry, searchFinds ({ entry->item.name, entry->item.category, entry->item.description }), y, 56, 4);

    setContentHeight (y);
}
