#include "designer/controls/RDrumPadDesign.h"
#include "controls/ControlFactory.h"
#include "designer/controls/ControlPictures.h"

RDrumPadDesign::RDrumPadDesign (juce::ValueTree controlNode, juce::MidiKeyboardState& state)
    : DesignControl (std::move (controlNode), "Moving drum pad",
                     { IDs::opacity, IDs::midiNote, IDs::drumPadOffColor, IDs::drumPadOnColor, IDs::colorizeDrumPad }),
      keyboardState (state)
{
    if (! node.hasProperty (IDs::colorizeDrumPad))
        node.setProperty (IDs::colorizeDrumPad, true, nullptr);

    frame.staysInside = false;
    frame.snapsToGrid = true;
    frame.setMenu ("Drum Pad Actions:", { frame.duplicateItem ("Duplicate Drum Pad"), frame.removeItem ("Remove Drum Pad") });
}

void RDrumPadDesign::rebuild()
{
    const auto picture = findControlPicture (node, { IDs::drumImageName, IDs::drumImagePath });
    pad = show (ControlFactory::createDrumPad (node, picture, keyboardState, true));
    pad->storedState = node[IDs::toggleState];
    pad->onPress = [this] { setLit (true); };
    pad->onRelease = [this] { setLit (false); };
    frame.completeStoredSize();
}

void RDrumPadDesign::setLit (bool isLit)
{
    pad->storedState = isLit;
    pad->repaint();
}

void RDrumPadDesign::nodeChanged (const juce::Identifier& property)
{
    if (property == IDs::toggleState && pad != nullptr)
        setLit (node[IDs::toggleState]);
}
