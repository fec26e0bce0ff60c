#pragma once

#include "tests/support/Children.h"

/** What a user does with a property row, and sees in it. */
namespace RowUser
{
    inline juce::String getText (const juce::PropertyComponent& row)    { return findChild<juce::Label> (row).getText(); }

    /** Replaces the text of its field or value box, and ends the edit. */
    inline void type (juce::PropertyComponent& row, const juce::String& text)
    {
        auto& label = findChild<juce::Label> (row);
        label.showEditor();

        auto& editor = *label.getCurrentTextEditor();
        editor.clear();
        editor.insertTextAtCaret (text);
        label.hideEditor (false);
        runPendingMessages();
    }

    /** The selector that the row's button opens. */
    inline juce::ColourSelector& openPicker (juce::Component& row)
    {
        pressButton (row, {});
        return findChild<juce::ColourSelector> (*juce::Component::getCurrentlyModalComponent());
    }

    inline bool closePicker()
    {
        juce::Component::getCurrentlyModalComponent()->keyPressed (juce::KeyPress (juce::KeyPress::escapeKey));
        const auto isClosed = runMessagesUntil ([] { return juce::Component::getCurrentlyModalComponent() == nullptr; });
        runPendingMessages();
        return isClosed;
    }

    /** False when neither the menu nor one inside it has the item. */
    inline bool choose (const juce::PopupMenu& menu, const juce::String& itemText)
    {
        for (juce::PopupMenu::MenuItemIterator items (menu, true); items.next();)
        {
            if (const auto& item = items.getItem(); item.text == itemText && item.action != nullptr)
            {
                item.action();
                return true;
            }
        }

        return false;
    }
}
