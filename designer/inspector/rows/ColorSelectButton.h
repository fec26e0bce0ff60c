#pragma once

#include "controls/ColorUtil.h"
#include "widgets/rows/ColourChoice.h"
#include "widgets/rows/PropertyRow.h"

/** A colour, stored as hexadecimal text. One visit to the picker is one undo step. */
class ColorSelectButton final : public PropertyRow
{
public:
    explicit ColorSelectButton (const Target& target) : PropertyRow (target)
    {
        choice.setName (target.label);
        choice.onOpen = [this] { beginGesture(); };
        choice.onChange = [this] { commit (choice.getColour().toString()); };
        choice.onClose = [this] { endGesture(); };
        addAndMakeVisible (choice);
        refresh();
    }

    void refresh() override    { choice.setColour (ColorUtil::read (getStoredValue(), {})); }

private:
    ColourChoice choice { "Select a color...", { 500, 600 } };
};
