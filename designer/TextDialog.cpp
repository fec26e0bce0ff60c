#include "designer/TextDialog.h"

void askForText (juce::Component& owner, const juce::String& title, const juce::String& question, const juce::String& currentText,
                 std::function<void (const juce::String&)> onConfirmed)
{
    auto window = std::make_shared<juce::AlertWindow> (title, question, juce::MessageBoxIconType::QuestionIcon);
    window->addTextEditor ("name", currentText);
    window->addButton ("OK", 1, juce::KeyPress (juce::KeyPress::returnKey));
    window->addButton ("Cancel", 0, juce::KeyPress (juce::KeyPress::escapeKey));

    window->enterModalState (true, juce::ModalCallbackFunction::create ([window, safe = juce::Component::SafePointer (&owner), onConfirmed] (int result)
    {
        if (result == 1 && safe != nullptr)
            onConfirmed (window->getTextEditorContents ("name"));
    }));
}
