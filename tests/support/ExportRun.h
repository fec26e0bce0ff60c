#pragma once

#include "export/ExportManager.h"
#include "tests/support/Messages.h"

/** Goes through an export's windows as the user does, from the open settings window on. */
class ExportRun
{
public:
    explicit ExportRun (ExportManager& exportManager) : manager (exportManager) {}

    static juce::AlertWindow* getWindow()    { return dynamic_cast<juce::AlertWindow*> (juce::Component::getCurrentlyModalComponent()); }

    /** False when it isn't there or can't be pressed. */
    static bool press (const juce::String& text)
    {
        auto* window = getWindow();

        for (int i = 0; window != nullptr && i < window->getNumButtons(); ++i)
        {
            if (auto* button = window->getButton (i); button->getButtonText() == text && button->isEnabled())
            {
                button->triggerClick();
                runPendingMessages();
                return true;
            }
        }

        return false;
    }

    bool build (const juce::String& pluginType, const juce::String& name, const juce::String& company, const juce::File& folder)
    {
        auto* window = getWindow();

        if (window == nullptr || window->getTextEditor ("Plugin Name") == nullptr)
            return false;

        auto& types = *window->getComboBoxComponent ("Plugin Type");

        for (int i = 0; i < types.getNumItems(); ++i)
            if (types.getItemText (i) == pluginType)
                types.setSelectedItemIndex (i);

        window->getTextEditor ("Plugin Name")->setText (name);
        window->getTextEditor ("Company Name")->setText (company);
        manager.chooseFolder = [folder] (auto onChosen) { onChosen (folder); };
        return press ("Build Installer");
    }

    // What it says last
    static constexpr auto succeeded = "Export finished successfully!", succeededWithWarnings = "Export finished, with warnings";

    /** On this system, with the placeholder for a licence agreement: on Linux nobody is shown one. */
    static juce::String getSuccess()    { return ExportPlatform::getCurrent().isLinux() ? succeeded : succeededWithWarnings; }

    /** Waits for a question with this button. */
    static bool answer (const juce::String& text)    { return runMessagesUntil ([&] { return press (text); }); }

    /** Waits for the end and closes the window; returns what it said last. */
    juce::String finish (const juce::String& button = "Ok")
    {
        const auto hasEnded = [this] { return manager.getState() == ExportState::finished || manager.getState() == ExportState::failed; };

        if (! runMessagesUntil (hasEnded, 120000))
            return "still running";

        const auto status = manager.getStatusWindow()->getStatus();
        return press (button) && manager.getState() == ExportState::idle ? status : "does not close";
    }

private:
    ExportManager& manager;
};
