#include "designer/controls/RButtonDesign.h"
#include "designer/canvas/GUIView.h"
#include "designer/controls/ControlPictures.h"
#include "designer/controls/PlaceholderPictures.h"
#include "services/RUndoManager.h"

namespace
{
    const PictureReplacement replacement { "default_onButton", "Select replacement asset...",
                                           "The new asset has been applied to both button states." };

    bool isCheckbox (const juce::ValueTree& node)
    {
        return node[IDs::controlRole] == "checkbox"
            || node[IDs::onImageName].toString().containsIgnoreCase ("checkbox")
            || node[IDs::offImageName].toString().containsIgnoreCase ("checkbox");
    }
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
    auto on  = findControlPicture (node, { IDs::onImageName, IDs::onImagePath }),
         off = findControlPicture (node, { IDs::offImageName, IDs::offImagePath });

    if (! on.isValid())
        on = isCheckbox (node) ? PlaceholderPictures::createCheckbox (juce::Colour (0xff35f4cf), true)
                               : PlaceholderPictures::createButtonFace (juce::Colour (0xff2f80ed), "ON");

    if (! off.isValid())
        off = isCheckbox (node) ? PlaceholderPictures::createCheckbox (juce::Colour (0xff93a3b8), false)
                                : PlaceholderPictures::createButtonFace (juce::Colour (0xff3d4655), "OFF");

    button = show (std::make_unique<RButton> (on, off, node[IDs::toggle], node[IDs::opacity]));
    button->setToggleState (node[IDs::toggleState], juce::dontSendNotification);
    button->onClick = [this] { clicked(); };
    frame.completeStoredSize();
}

void RButtonDesign::clicked()
{
    const auto isOn = button->getToggleState(); // a momentary button is always off by now
    node.setProperty (IDs::toggleState, isOn, RUndoManager::get());

    if (auto* canvas = frame.findCanvas())
        canvas->buttonToggled (frame.getCompIndex(), isOn);
}

void RButtonDesign::nodeChanged (const juce::Identifier& property)
{
    if (property == IDs::componentValue)
        node.setProperty (IDs::toggleState, (float) node[IDs::componentValue] > 0.5f, nullptr);
    else if (property == IDs::toggleState && button != nullptr)
        button->setToggleState (node[IDs::toggleState], juce::dontSendNotification);
}
