#include "designer/controls/RKeyboardDesign.h"
#include "controls/ControlFactory.h"

RKeyboardDesign::RKeyboardDesign (juce::ValueTree controlNode, juce::MidiKeyboardState& state)
    : DesignControl (std::move (controlNode), "Moving keyboard",
                     { IDs::whiteNoteColor, IDs::blackNoteColor, IDs::lineColor, IDs::keyOverColor, IDs::keyDownColor,
                       IDs::keyWidth, IDs::keyRangeStart, IDs::keyRangeEnd }),
      keyboardState (state)
{
    frame.setMenu ("Keyboard Actions:", { frame.duplicateItem ("Duplicate Keyboard"), frame.removeItem ("Remove Keyboard") });
}

void RKeyboardDesign::rebuild()
{
    show (ControlFactory::createKeyboard (node, keyboardState));
    frame.completeStoredSize();
}
