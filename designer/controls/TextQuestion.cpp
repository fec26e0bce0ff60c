#include "designer/controls/TextQuestion.h"

juce::AlertWindow* TextQuestion::ask (std::function<void (const juce::String&)> accepted) const
{
    auto* window = new juce::AlertWindow (title, message, icon);
    window->addTextEditor ("text", text, fieldLabel);
    window->getTextEditor ("text")->setExplicitFocusOrder (1); // otherwise a button gets the keys
    window->addButton ("OK", 1, juce::KeyPress (juce::KeyPress::returnKey));
    window->addButton ("Cancel", 0, juce::KeyPress (juce::KeyPress::escapeKey));

    window->enterModalState (true, juce::ModalCallbackFunction::create ([window = juce::Component::SafePointer (window), accepted = std::move (accepted)] (int result)
    {
        if (result == 1 && window != nullptr)
            accepted (window->getTextEditorContents ("text"));
    }), true);

    return window;
}
