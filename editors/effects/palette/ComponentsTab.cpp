#include "editors/effects/palette/ComponentsTab.h"

#include "editors/effects/palette/PaletteContents.h"
#include "widgets/themes/Palette.h"

class ComponentsTab::CollapsibleCategoryHeader final : public juce::Button
{
public:
    explicit CollapsibleCategoryHeader (const FXComponentCategory& category) : Button (category.title), colour (category.colour)
    {
        setClickingTogglesState (true);
        setToggleState (true, juce::dontSendNotification);
        setWantsKeyboardFocus (false);
        setMouseCursor (juce::MouseCursor::PointingHandCursor);
    }

    bool isExpanded() const    { return getToggleState(); }

private:
    void paintButton (juce::Graphics& g, bool isUnderMouse, bool) override
    {
        auto area = getLocalBounds();
        g.fillAll (isUnderMouse ? juce::Colour (70, 48, 24) : DarkColors::sectionHeader);
        g.setColour (colour);
        g.fillRect (area.removeFromLeft (3));

        g.setColour (DarkColors::accent);
        g.setFont (juce::FontOptions (14.0f, juce::Font::bold));
        g.drawText (isExpanded() ? "-" : "+", area.removeFromLeft (22), juce::Justification::centred);
        g.setFont (juce::FontOptions (14.0f));
        g.drawText (getName().toUpperCase(), area, juce::Justification::centredLeft);
    }

    const juce::Colour colour;
};

class ComponentsTab::DraggableComponentItem final : public DragSource
{
public:
    explicit DraggableComponentItem (const FXComponentItem& itemToShow)
        : DragSource (itemToShow.name, itemToShow.createDragDescription()), item (itemToShow)
    {
    }

    void paint (juce::Graphics& g) override
    {
        const auto tile = getLocalBounds().toFloat().reduced (0.5f);
        g.setColour (isMouseOver() ? juce::Colour (60, 60, 65) : juce::Colour (45, 45, 50));
        g.fillRoundedRectangle (tile, 4.0f);
        g.setColour (juce::Colour (80, 80, 85));
        g.drawRoundedRectangle (tile, 4.0f, 1.0f);

        auto area = getLocalBounds().reduced (6);
        paintIcon (g, area.removeFromLeft (32).toFloat().withSizeKeepingCentre (20.0f, 20.0f));
        area.removeFromLeft (4);

        g.setColour (juce::Colours::white);
        g.setFont (12.0f);
        g.drawText (item.name, area.removeFromTop (17), juce::Justification::centredLeft);
        g.setColour (juce::Colour (150, 150, 150));
        g.setFont (10.0f);
        g.drawText (item.description, area, juce::Justification::centredLeft);
    }

    const FXComponentItem& item;

private:
    void paintIcon (juce::Graphics& g, juce::Rectangle<float> area) const
    {
        g.setColour (juce::Colour (100, 150, 200));

        if (item.componentType == "knob")
            g.drawEllipse (area, 2.0f);
        else if (item.componentType == "fader")
            g.fillRect (area.withSizeKeepingCentre (6.0f, 24.0f));
        else if (item.componentType == "button")
            g.fillRoundedRectangle (area, 4.0f);
        else
            g.drawRect (area, 2.0f);
    }
};

struct ComponentsTab::Category
{
    explicit Category (const FXComponentCategory& category) : header (category) {}

    CollapsibleCategoryHeader header;
    juce::OwnedArray<DraggableComponentItem> entries;
};

//==============================================================================
ComponentsTab::ComponentsTab() : PaletteList ("Search components...")
{
    for (const auto& listed : getFXComponentCategories())
    {
        auto& category = *categories.add (new Category (listed));
        category.header.onClick = [this] { layOutEntries(); };
        content.addAndMakeVisible (category.header);

        for (const auto& item : listed.items)
            content.addAndMakeVisible (category.entries.add (new DraggableComponentItem (item)));
    }
}

ComponentsTab::~ComponentsTab() = default;

void ComponentsTab::layOutEntries()
{
    const auto isFound = [this] (const DraggableComponentItem* entry)
    {
        return searchFinds ({ entry->item.name, entry->item.category, entry->item.linkedParameter });
    };

    int y = 4;

    for (auto* category : categories)
    {
        stack (category->header, std::any_of (category->entries.begin(), category->entries.end(), isFound), y, 26, 2);

        for (auto* entry : category->entries)
            stack (*entry, isSearching() ? isFound (entry) : category->header.isExpanded(), y, 44, 2);
    }

    setContentHeight (y + 8);
}
