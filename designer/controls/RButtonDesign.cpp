#include "designer/controls/RButtonDesign.h"
#include "controls/ControlFactory.h"
#include "designer/canvas/GUIView.h"
#include "designer/controls/ControlPictures.h"

namespace
{
    const PictureReplacement replacement { "default_onButton", "Select replacement asset...",
                                           "The new asset has been applied to both button states." };
}

RButtonDesign::RButtonDesign (juce::ValueTree controlNode)
    : DesignControl (std::move (controlNode), "Moving button", { IDs::opacity, IDs::toggle, IDs::controlRole })
{
    frame.setMenu ("Button Actions:", { frame.duplicateItem ("Duplicate Button"),
                                        frame.disconnectItem(),
                                        frame.removeItem ("Remove Button"),
                                        replacement.createMenuItem (frame, *this, node) });
}

void RButtonDesign::rebuild()
{
    button = show (ControlFactory::createButton (node, findControlPicture (node, { IDs::onImageName, IDs::onImagePath }),
                                                 findControlPicture (node, { IDs::offImageName, IDs::offImagePath })));
    button->setToggleState (node[IDs::toggleState], juce::dontSendNotification);
    button->onClick = [this] { clicked(); };
    frame.completeStoredSize();
}

void RButtonDesign::modeChanged()
{
    updateMouse();
    nodeChanged (IDs::toggleState);
}

void RButtonDesign::clicked()
{
    auto isOn = button->getToggleState(); // a momentary button is always off by now

    if (node[IDs::panelId].toString().isNotEmpty())
        button->setToggleState (isOn = flipToggleState(), juce::dontSendNotification);
    else
        setTriedState (IDs::toggleState, isOn);

    if (auto* canvas = frame.findCanvas())
        canvas->buttonToggled (frame.getCompIndex(), isOn);
}

void RButtonDesign::setParameterValue (float value)    { setTriedState (IDs::toggleState, value > 0.5f); }

void RButtonDesign::nodeChanged (const juce::Identifier& property)
{
    if (property == IDs::componentValue)
        setParameterValue (node[IDs::componentValue]);
    else if (property == IDs::toggleState && button != nullptr)
        button->setToggleState (node[IDs::toggleState], juce::dontSendNotification);
}
