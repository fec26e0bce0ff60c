#include "designer/tools/assets/ComponentTreeBrowser.h"

#include "designer/canvas/CanvasDrops.h"
#include "services/JsonText.h"
#include "widgets/themes/ThemeManager.h"

namespace
{
    using New = NewControl;

    struct Entry { const char* name; New kind; };
    struct Category { const char* name; std::vector<Entry> entries; };

    const Category categories[]
    {
        { "Controls",   { { "Knob", New::knob }, { "Fader", New::fader }, { "Button", New::button }, { "Checkbox", New::checkbox },
                          { "Drop-down", New::dropDown }, { "Label", New::label } } },
        { "Meters",     { { "Meter", New::meter }, { "VU Meter", New::vuMeter }, { "Spectrum Analyzer", New::analyzer },
                          { "Visual EQ", New::visualEQ }, { "MIDI Meter", New::midiMeter } } },
        { "Containers", { { "Tabbed Container", New::tabbedContainer }, { "Panel Container", New::panelContainer },
                          { "Expansion Browser", New::expansionBrowser }, { "Preset Browser", New::presetBrowser } } },
        { "Media",      { { "Static Image", New::staticImage } } }
    };

    class Item final : public juce::TreeViewItem
    {
    public:
        explicit Item (juce::String itemName, int id = 0) : name (std::move (itemName)), componentId (id) {}

        bool mightContainSubItems() override           { return isCategory(); }
        juce::String getUniqueName() const override    { return name; }

        juce::var getDragSourceDescription() override
        {
            return isCategory() ? juce::var() : createObject ({ { "source", "ComponentBrowser" }, { "componentId", componentId } });
        }

        void paintItem (juce::Graphics& g, int width, int height) override
        {
            const auto& theme = ThemeManager::getInstance().getCurrentTheme();
            const auto left = isCategory() ? 8 : 18;

            if (isSelected())
                g.fillAll (theme.accent.withAlpha (0.25f));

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
            item->addSubItem (new Item (entry.name, CanvasDrops::getComponentId (entry.kind)));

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
