#include "designer/controls/RLabelDesign.h"
#include "controls/FontLibrary.h"
#include "controls/RLabel.h"
#include "designer/canvas/GUIView.h"
#include "designer/controls/TextQuestion.h"
#include "services/RUndoManager.h"

RLabelDesign::RLabelDesign (juce::ValueTree controlNode)
    : DesignControl (std::move (controlNode), "Move label", { IDs::text, IDs::fontHeight, IDs::textColor, IDs::labelTypeface })
{
    frame.alignDragsWithGrid();
    frame.setMenu ("Label Actions:", { frame.duplicateItem ("Duplicate Label"), frame.removeItem ("Remove Label") });
}

void RLabelDesign::rebuild()
{
    const auto typeface = node[IDs::labelTypeface].toString();
    const float height = node[IDs::fontHeight];

    auto* label = show (std::make_unique<RLabel>());
    label->setInterceptsMouseClicks (false, false); // not even in preview mode
    label->setText (node[IDs::text], juce::dontSendNotification);
    label->setColour (juce::Label::textColourId, getColour (IDs::textColor));
    label->setFont (FontLibrary::getFont (typeface.isEmpty() ? juce::Font::getDefaultSansSerifFontName() : typeface, height > 0.0f ? height : 24.0f));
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

    TextQuestion { "Edit Label", "Enter new text:", {}, node[IDs::text], juce::MessageBoxIconType::QuestionIcon }.ask ([label = SafePointer (this)] (const juce::String& text)
    {
        if (label != nullptr)
            label->node.setProperty (IDs::text, text, RUndoManager::get());
    });
}
