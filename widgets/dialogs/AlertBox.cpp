#include "widgets/dialogs/AlertBox.h"

#include "services/XmlText.h"
#include "widgets/dialogs/NewWindowPlace.h"
#include "widgets/dialogs/StyledAlertWindow.h"

namespace
{
    AlertBox::Button agreeing (const juce::String& text)    { return { text, 1, juce::KeyPress (juce::KeyPress::returnKey) }; }
    AlertBox::Button cancelling()                           { return { "Cancel", 0, juce::KeyPress (juce::KeyPress::escapeKey) }; }

    /** The first field is "text", the others have their number behind it. */
    juce::String getFieldName (int index)    { return index == 0 ? "text" : "text" + juce::String (index); }

    std::unique_ptr<juce::AlertWindow> createWindow (const juce::String& title, const juce::String& message, juce::MessageBoxIconType icon,
                                                     const AlertBox::Buttons& buttons, const std::vector<AlertBox::Field>& fields = {})
    {
        auto window = std::make_unique<StyledAlertWindow> (title, message, icon);

        // The focus decides where typing goes and what the return key presses: fields first, then the agreeing button.
        int focusOrder = 0;

        for (const auto& field : fields)
        {
            const auto name = getFieldName (focusOrder);
            window->addTextEditor (name, field.text, field.label);
            window->getTextEditor (name)->setInputRestrictions (longestTypedText);
            window->getTextEditor (name)->setExplicitFocusOrder (++focusOrder);
        }

        for (const auto& button : buttons)
        {
            const auto isDefault = button.key == juce::KeyPress (juce::KeyPress::returnKey);
            window->addButton (button.text, button.result, button.key);
            window->getButton (button.text)->setExplicitFocusOrder (focusOrder + (isDefault ? 1 : 2));
        }

        window->setColour (juce::AlertWindow::textColourId, juce::Colours::white);
        window->setColour (juce::AlertWindow::outlineColourId, juce::Colour (0xff00807d));
        holdNewWindowInPlace (*window);
        return window;
    }
}

void AlertBox::open (std::unique_ptr<juce::AlertWindow> newWindow, std::function<void (int)> onResult)
{
    window = std::move (newWindow);
    window->enterModalState (true, juce::ModalCallbackFunction::create (
        [box = juce::WeakReference<AlertBox> (this), shown = juce::Component::SafePointer (window.get()), onResult] (int result)
    {
        if (box == nullptr)
            return;

        if (shown != nullptr)
            shown->setVisible (false);

        if (onResult != nullptr)
            onResult (shown != nullptr ? result : 0);
    }));
}

void AlertBox::show (const juce::String& title, const juce::String& message, juce::MessageBoxIconType icon, const Buttons& buttons,
                     std::function<void (int)> onResult)
{
    open (createWindow (title, message, icon, buttons), std::move (onResult));
}

void AlertBox::show (const juce::String& title, const juce::String& message, juce::MessageBoxIconType icon)
{
    show (title, message, icon, { agreeing ("OK") });
}

void AlertBox::confirm (const juce::String& title, const juce::String& message, juce::MessageBoxIconType icon,
                        const juce::String& agreeText, std::function<void()> onAgreed)
{
    ask (title, message, icon, {}, agreeText, [onAgreed] (const juce::StringArray&) { onAgreed(); });
}

void AlertBox::ask (const juce::String& title, const juce::String& message, juce::MessageBoxIconType icon, const std::vector<Field>& fields,
                    const juce::String& agreeText, std::function<void (const juce::StringArray&)> onAgreed)
{
    open (createWindow (title, message, icon, { agreeing (agreeText), cancelling() }, fields),
          [this, numFields = (int) fields.size(), onAgreed] (int result)
    {
        if (result != 1)
            return;

        juce::StringArray texts;

        for (int i = 0; i < numFields; ++i)
            texts.add (window->getTextEditorContents (getFieldName (i)));

        onAgreed (texts);
    });
}

void AlertBox::tell (const juce::String& title, const juce::String& message, juce::MessageBoxIconType icon)
{
    createWindow (title, message, icon, { agreeing ("OK") }).release()->enterModalState (true, nullptr, true);
}

juce::String AlertBox::listNames (const juce::StringArray& names, int mostNames)
{
    return names.joinIntoString ("\n", 0, mostNames)
         + (names.size() > mostNames ? "\nand " + juce::String (names.size() - mostNames) + " more" : juce::String());
}

juce::String AlertBox::listNames (const juce::Array<juce::File>& files)
{
    juce::StringArray names;

    for (const auto& file : files)
        names.add (file.getFileName());

    return listNames (names);
}
