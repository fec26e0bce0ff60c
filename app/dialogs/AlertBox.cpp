#include "app/dialogs/AlertBox.h"

void AlertBox::show (const juce::String& title, const juce::String& message, juce::MessageBoxIconType icon, const Buttons& buttons,
                     std::function<void (int)> onResult)
{
    window = std::make_unique<juce::AlertWindow> (title, message, icon);

    for (const auto& button : buttons)
    {
        window->addButton (button.text, button.result, button.key);

        // the focus decides what the return key presses
        window->getButton (button.text)->setExplicitFocusOrder (button.key == juce::KeyPress (juce::KeyPress::returnKey) ? 1 : 2);
    }

    window->setColour (juce::AlertWindow::textColourId, juce::Colours::white);
    window->setColour (juce::AlertWindow::outlineColourId, juce::Colour (0xff00807d));

    window->enterModalState (true, juce::ModalCallbackFunction::create (
        [box = juce::WeakReference<AlertBox> (this), shown = juce::Component::SafePointer<juce::AlertWindow> (window.get()), onResult] (int result)
    {
        if (box == nullptr)
            return;

        if (shown != nullptr)
            shown->setVisible (false);

        if (onResult != nullptr)
            onResult (result);
    }));
}

void AlertBox::show (const juce::String& title, const juce::String& message, juce::MessageBoxIconType icon)
{
    show (title, message, icon, { { "OK", 1, juce::KeyPress (juce::KeyPress::returnKey) } });
}
