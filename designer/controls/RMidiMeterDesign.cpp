#include "designer/controls/RMidiMeterDesign.h"
#include "controls/ControlFactory.h"
#include "designer/controls/ControlPictures.h"

RMidiMeterDesign::RMidiMeterDesign (juce::ValueTree controlNode, juce::MidiKeyboardState& state)
    : DesignControl (std::move (controlNode), "Moving MIDI meter", { IDs::opacity }), keyboardState (state)
{
    frame.setMenu ("Midi Meter Actions:", { frame.duplicateItem ("Duplicate Midi Meter"), frame.removeItem ("Remove Midi Meter") });
}

void RMidiMeterDesign::rebuild()
{
    light = show (ControlFactory::createMidiMeter (node, findControlPicture (node, { IDs::onImageName, IDs::onImagePath }),
                                                   findControlPicture (node, { IDs::offImageName, IDs::offImagePath }),
                                                   keyboardState, ! isLive()));
    light->storedState = node[IDs::toggleState];
    frame.completeStoredSize();
}

void RMidiMeterDesign::nodeChanged (const juce::Identifier& property)
{
    if (property != IDs::toggleState || light == nullptr)
        return;

    light->storedState = node[IDs::toggleState];
    light->repaint();
}
