#include "designer/controls/RLabelDesign.h"
#include "controls/ControlFactory.h"
#include "controls/RLabel.h"
#include "designer/canvas/GUIView.h"
#include "services/RUndoManager.h"

RLabelDesign::RLabelDesign (juce::ValueTree controlNode)
    : DesignControl (std::move (controlNode), "Move label", { IDs::text, IDs::fontHeight, IDs::textColor, IDs::labelTypeface })
{
    frame.alignDragsWithGrid();
    frame.setMenu ("Label Actions:", { frame.duplicateItem ("Duplicate Label"), frame.removeItem ("Remove Label") });
}

void RLabelDesign::rebuild()
{
    auto* label = show (std::make_unique<RLabel>());
    label->setInterceptsMouseClicks (false, false); // not even in preview mode
    ControlFactory::applyLook (*label, node);
    frame.completeStoredSize();
}

void RLabelDesign::mouseDown (const juce::MouseEvent&)
{
    if (! frame.isPreviewModeOn() || (node[IDs::panelId].toString().isEmpty() && node[IDs::linkID].toString().isEmpty()))
        return;

    const auto isOn = flipToggleState();

    if (auto* canvas = frame.findCanvas())
        canvas->labelToggled (frame.getCompIndex(), isOn);
}

void RLabelDesign::mouseDoubleClick (const juce::MouseEvent&)
{
    if (frame.isPreviewModeOn())
        return;

    auto window = std::make_shared<juce::AlertWindow> ("Edit Label", "Enter new text:", juce::MessageBoxIconType::QuestionIcon);
    window->addTextEditor ("text", node[IDs::text]);
    window->addButton ("OK", 1, juce::KeyPress (juce::KeyPress::returnKey));
    window->addButton ("Cancel", 0, juce::KeyPress (juce::KeyPress::escapeKey));

    window->enterModalState (true, juce::ModalCallbackFunction::create ([window, label = SafePointer (this)] (int result)
    {
        if (result == 1 && label != nullptr)
            label->node.setProperty (IDs::text, window->getTextEditorContents ("text"), RUndoManager::get());
    }));
}
