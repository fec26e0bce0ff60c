#include "controls/RDropDown.h"

RDropDown::RDropDown()
{
    setLookAndFeel (&look);
    setWantsKeyboardFocus (false); // an arrow meant for the host would load the next preset over the sound that the user has made
}

RDropDown::~RDropDown()
{
    hidePopup(); // an open menu still draws with our look
    setLookAndFeel (nullptr);
}

void RDropDown::showPopup()
{
    for (juce::PopupMenu::MenuItemIterator i (*getRootMenu()); i.next();)
        if (auto& item = i.getItem(); item.itemID != 0 && item.itemID == getSelectedId())
            item.action = [box = SafePointer (this)] { if (box != nullptr) juce::NullCheckedInvocation::invoke (box->onChosenAgain); };
        else
            item.action = nullptr;

    ComboBox::showPopup();
}
