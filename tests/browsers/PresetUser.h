/*
 * Finds controls below a component by type and by name or title, works them as a user would, and
 * turns lists into text that a test can compare. The actions build on one search, which throws
 * when nothing matches, so a test stops at the missing control. Clicks and text changes arrive as
 * messages, which is why the helpers that cause them run the message queue before they return.
 */
#pragma once

#include "library/browsers/presets/AppPresetBrowser.h"
#include "tests/support/ComponentSearch.h"
#include "tests/support/Messages.h"

/** Works a preset bar or browser through its controls. */
namespace PresetUser
{
    /** The first control of that type with this name or title; the first of all for an empty name. */
    template <typename Type>
    Type& find (juce::Component& parent, const juce::String& name = {})
    {
        const auto isWanted = [&] (auto& each) { return name.isEmpty() || each.getName() == name || each.getTitle() == name; };

        if (auto* found = findComponent<Type> (parent, isWanted))
            return *found;

        throw std::runtime_error ("no such control: " + name.toStdString());
    }

    inline void press (juce::Component& parent, const juce::String& button)
    {
        /* The click is only posted as a message here; without the next call the test would go on
           before the button has reacted. */
        find<juce::Button> (parent, button).triggerClick();
        runPendingMessages();
    }

    inline void type (juce::Component& parent, const juce::String& editor, const juce::String& text)
    {
        find<juce::TextEditor> (parent, editor).setText (text);
        runPendingMessages();
    }

    inline juce::AlertWindow* getAlert()    { return dynamic_cast<juce::AlertWindow*> (juce::Component::getCurrentlyModalComponent()); }

    /** Fills the first lines of the open alert in, and presses one of its buttons. */
    inline void answer (const juce::String& button, juce::StringArray texts = {})
    {
        auto* alert = getAlert();

        if (alert == nullptr)
            return;

        /* Texts go to the editors in child order, and a text leaves the list once it is used;
           editors beyond the last text keep what they hold. */
        for (auto* child : alert->getChildren())
            if (auto* editor = dynamic_cast<juce::TextEditor*> (child); editor != nullptr && ! texts.isEmpty())
                editor->setText (texts.strings.removeAndReturn (0));

        alert->triggerButtonClick (button);
        runMessagesUntil ([] { return getAlert() == nullptr; });
        runPendingMessages();
    }

    /** "One, [Two], Three": the selected one is in brackets. */
    inline juce::String describe (juce::StringArray items, int selected)
    {
        /* With nothing selected the index is -1, and the items are joined without brackets. */
        if (juce::isPositiveAndBelow (selected, items.size()))
            items.set (selected, "[" + items[selected] + "]");

        return items.joinIntoString (", ");
    }

    inline juce::String describe (const juce::ComboBox& box)
    {
        juce::StringArray items;

        for (int i = 0; i < box.getNumItems(); ++i)
            items.add (box.getItemText (i));

        return describe (items, box.getSelectedItemIndex());
    }

    inline juce::String describe (AppPresetBrowser& browser, const juce::String& column)
    {
        const auto& list = find<BrowserColumn> (browser, column);
        return describe (list.getItems(), list.getSelectedRow());
    }

    inline void choose (AppPresetBrowser& browser, const juce::String& column, const juce::String& item)
    {
        auto& list = find<BrowserColumn> (browser, column);
        list.selectRow (list.getItems().indexOf (item));
    }

    /** Opens "Edit Preset". */
    inline void doubleClick (AppPresetBrowser& browser, const juce::String& preset)
    {
        auto& list = find<BrowserColumn> (browser, "Presets");
        /* Calls the column's own callback with the row number; no row is selected first. */
        list.onDoubleClick (list.getItems().indexOf (preset));
    }
}
