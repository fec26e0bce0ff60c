#include "designer/controls/RKeyboardDesign.h"
#include "controls/RKeyboard.h"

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
    auto* keys = show (std::make_unique<RKeyboard> (keyboardState));

    const auto lowest = juce::jlimit (0, 127, (int) node[IDs::keyRangeStart]);
    keys->setAvailableRange (lowest, juce::jlimit (lowest, 127, (int) node[IDs::keyRangeEnd]));
    keys->setKeyWidth (juce::jlimit (0.0f, 1.0f, (float) node[IDs::keyWidth]) * 95.0f + 5.0f);

    using Keys = juce::MidiKeyboardComponent;

    for (const auto& [id, property] : { std::pair { Keys::whiteNoteColourId, IDs::whiteNoteColor }, { Keys::blackNoteColourId, IDs::blackNoteColor },
                                        { Keys::keySeparatorLineColourId, IDs::lineColor }, { Keys::mouseOverKeyOverlayColourId, IDs::keyOverColor },
                                        { Keys::keyDownOverlayColourId, IDs::keyDownColor } })
        keys->setColour (id, getColour (property));

    frame.completeStoredSize();
}
