#include "designer/canvas/CanvasMenus.h"
#include "designer/canvas/GUIView.h"
#include "services/RUndoManager.h"
#include "widgets/rows/UndoStep.h"

namespace
{
    using New = NewControl;

    constexpr std::pair<const char*, New> newControls[] {
        { "Knob", New::knob }, { "Fader", New::fader }, { "Button", New::button }, { "Checkbox", New::checkbox },
        { "Combo Box", New::dropDown }, { "Label", New::label }, { "Meter", New::meter },
        { "Expansion Browser", New::expansionBrowser }, { "Preset Browser", New::presetBrowser },
        { "VU Meter", New::vuMeter }, { "Spectrum Analyzer", New::analyzer }, { "Keyboard", New::keyboard },
        { "Drum Pad", New::drumPad }, { "MIDI Meter", New::midiMeter }, { "Vendor Button", New::vendorButton },
        { "Static Image", New::staticImage }, { "Visual EQ", New::visualEQ },
        { "Tabbed Container", New::tabbedContainer }, { "Panel Container", New::panelContainer }, { "LED", New::led }
    };

    static_assert (std::size (newControls) == (size_t) New::numKinds);

    /** An undo step of its own. The canvas can go while its menu is open. */
    template <typename Action>
    std::function<void()> onCanvas (GUIView& canvas, Action action)
    {
        return [safe = juce::Component::SafePointer (&canvas), action]
        {
            if (safe == nullptr)
                return;

            const UndoStep step ({});
            action (*safe);
        };
    }

    void assignToTab (GUIView& canvas, const juce::ValueTree& container, const juce::String& tabId)
    {
        for (auto& node : canvas.getEditableSelection())
            if (node != container) // or nobody would find it
                node.setProperty (IDs::parentTabId, tabId, RUndoManager::get());
    }

    juce::PopupMenu createTabMenu (GUIView& canvas)
    {
        juce::PopupMenu menu;

        for (const auto& container : canvas.getControlNodes())
        {
            if (findControlKind (container)->type != ControlType::tabbedContainer)
                continue;

            juce::PopupMenu tabs;

            for (const auto& tab : container.getChildWithName (IDs::TABS))
            {
                const auto assign = [container, id = tab[IDs::tabId].toString()] (GUIView& c) { assignToTab (c, container, id); };
                tabs.addItem (tab.getProperty (IDs::tabName, "Tab " + juce::String (tabs.getNumItems() + 1)), onCanvas (canvas, assign));
            }

            menu.addSubMenu ("Container " + juce::String ((int) container[IDs::tabbedContainerIndex] + 1), tabs);
        }

        return menu;
    }

    juce::PopupMenu createLayerMenu (GUIView& canvas)
    {
        juce::PopupMenu menu;

        for (int i = 0; i < canvas.getLayerCount(); ++i)
            menu.addItem (canvas.getLayerName (i), onCanvas (canvas, [i] (GUIView& c)    { c.moveSelectedComponentsToLayer (i); }));

        return menu;
    }

    juce::PopupMenu createGroupMenu (GUIView& canvas)
    {
        juce::PopupMenu menu;

        for (const auto& group : canvas.getLayerGroups())
            if (const auto id = group[IDs::layerGroupID].toString(); id.isNotEmpty())
                menu.addItem (group.getProperty (IDs::layerName, "Group"),
                              onCanvas (canvas, [id] (GUIView& c) { c.moveSelectedComponentsToLayerGroup (id); }));

        return menu;
    }

    void addIfAny (juce::PopupMenu& menu, const juce::String& name, const juce::PopupMenu& subMenu)
    {
        if (subMenu.getNumItems() > 0)
            menu.addSubMenu (name, subMenu);
    }

    void show (juce::PopupMenu& menu)    { menu.showMenuAsync (juce::PopupMenu::Options().withMousePosition()); }
}

void CanvasMenus::showAddMenu (GUIView& canvas, juce::Point<int> position)
{
    juce::PopupMenu menu;
    menu.addSectionHeader ("Add Components:");

    for (const auto& [name, kind] : newControls)
        menu.addItem (name, onCanvas (canvas, [kind = kind, position] (GUIView& c)
        {
            const auto addition = c.selectAdded();
            c.createControl (kind, position.x, position.y);
        }));

    menu.addSeparator();
    menu.addSectionHeader ("Edit:");
    menu.addItem ("Copy (Ctrl+C)", onCanvas (canvas, [] (GUIView& c)    { c.copySelectedComponents(); }));
    menu.addItem ("Paste (Ctrl+V)", onCanvas (canvas, [position] (GUIView& c)    { c.pasteComponents (position.x, position.y); }));
    menu.addItem ("Duplicate (Ctrl+D)", onCanvas (canvas, [] (GUIView& c)    { c.duplicateSelectedComponents(); }));

    menu.addSeparator();
    menu.addSectionHeader ("Actions:");
    menu.addItem ("Save Selection as Template...", onCanvas (canvas, [] (GUIView& c)    { c.saveSelectionAsTemplate(); }));
    show (menu);
}

void CanvasMenus::showSelectionMenu (GUIView& canvas)
{
    if (canvas.getValidSelectedCompIndices().empty())
        return;

    juce::PopupMenu menu;
    menu.addSectionHeader ("Selection Actions:");
    addIfAny (menu, "Assign to Tab Container", createTabMenu (canvas));
    addIfAny (menu, "Move Selection to Layer", createLayerMenu (canvas));
    addIfAny (menu, "Move Selection to Layer Group", createGroupMenu (canvas));

    menu.addSeparator();
    menu.addItem ("Delete Selection", onCanvas (canvas, [] (GUIView& c)    { c.deleteSelectedComponents(); }));
    menu.addItem ("Duplicate Selection", onCanvas (canvas, [] (GUIView& c)    { c.duplicateSelectedComponents(); }));
    menu.addItem ("Save Selection as Template...", onCanvas (canvas, [] (GUIView& c)    { c.saveSelectionAsTemplate(); }));
    menu.addItem ("Create Group from Selection", onCanvas (canvas, [] (GUIView& c)    { c.createLayerGroupFromSelection(); }));
    show (menu);
}
