#include "export/dialogs/ResultAlerts.h"

void launchInstToPluginFailed (AlertBox& box, bool isWindows)
{
    const juce::String system (isWindows ? "Windows" : "macOS");
    box.show ("Export failed", "Please select a valid " + system + " Vantrel plug-in", juce::MessageBoxIconType::InfoIcon);
}

void launchInstToPluginWasSuccessful (AlertBox& box)
{
    box.show ("Export was successful", {}, juce::MessageBoxIconType::InfoIcon);
}

void launchInstToMultiplePluginsWasSuccessful (AlertBox& box, bool vst3Succeeded, bool auSucceeded)
{
    const auto describe = [] (const juce::String& format, bool succeeded)
    {
        return format + " Export: " + (succeeded ? "Succeded" : "Failed");
    };

    box.show ("Export Status", describe ("VST3", vst3Succeeded) + "\n" + describe ("AU", auSucceeded),
              juce::MessageBoxIconType::InfoIcon);
}
