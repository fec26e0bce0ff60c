#include "designer/tools/assets/ComponentTreeBrowser.h"

#include "designer/tools/DragDescription.h"
#include "widgets/themes/ThemeManager.h"

namespace
{
    struct Entry { const char* name; int componentId; }; // the canvas knows the kinds by these numbers
    struct Category { const char* name; std::vector<Entry> entries; };

    const Category categories[]
    {
        { "Controls",   { { "Knob", 1 }, { "Fader", 2 }, { "Button", 3 }, { "Checkbox", 4 }, { "Drop-down", 5 }, { "Label", 6 } } },
        { "Meters",     { { "Meter", 7 }, { "VU Meter", 8 }, { "Spectrum Analyzer", 9 }, { "Visual EQ", 15 }, { "MIDI Meter", 12 } } },
        { "Containers", { { "Tabbed Container", 16 }, { "Panel Container", 17 }, { "Expansion Browser", 18 }, { "Preset Browser", 19 } } },
        { "Media",      { { "Static Image", 14 } } }
    };

    class Item final : public juce::TreeViewItem
    {
    public:
        explicit Item (juce::String itemName, int id = 0) : name (std::move (itemName)), componentId (id) {}

        bool mightContainSubItems() override           { return isCategory(); }
        juce::String getUniqueName() const override    { return name; }

        juce::var getDragSourceDescription() override
        {
            return isCategory() ? juce::var() : describeDrag ("ComponentBrowser", { { "componentId", componentId } });
        }

        void paintItem (juce::Graphics& g, int width, int height) override
        {
            const auto& theme = ThemeManager::getInstance().getCurrentTheme();
            const auto left = isCategory() ? 8 : 18;

            g.fillAll (theme.panel.withAlpha (isSelected() ? 0.85f : 0.4f));
            g.setColour (theme.text);
            g.setFont (isCategory() ? 14.0f : 13.0f);
            g.drawText (name, left, 0, width - left, height, juce::Justification::centredLeft, true);
        }

    private:
        bool isCategory() const noexcept    { return componentId == 0; }

        const juce::String name;
        const int componentId;
    };
}

ComponentTreeBrowser::ComponentTreeBrowser() : root (std::make_unique<Item> ("Components"))
{
    for (const auto& category : categories)
    {
        auto item = std::make_unique<Item> (category.name);

        for (const auto& entry : category.entries)
            item->addSubItem (new Item (entry.name, entry.componentId));

        root->addSubItem (item.release());
    }

    tree.setDefaultOpenness (true);
    tree.setRootItemVisible (false);
    tree.setRootItem (root.get());
    addAndMakeVisible (tree);
}

void ComponentTreeBrowser::paint (juce::Graphics& g)
{
    g.fillAll (ThemeManager::getInstance().getCurrentTheme().panel.darker (0.2f));
}
