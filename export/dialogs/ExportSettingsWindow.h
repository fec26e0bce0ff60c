#pragma once

#include "export/ExportContext.h"
#include "export/ExportPlatform.h"

/** Asks what to export. Choices of type and platform go into the context at once. */
class ExportSettingsWindow final : public juce::AlertWindow
{
public:
    enum Result { cancel, playground, buildInstaller, test };

    ExportSettingsWindow (juce::Component* parent, ExportContext&, const ExportPlatform&);

    /** Takes over everything as it is shown. */
    void syncContextFromControls();

private:
    void takePlatform();
    void takeType();
    juce::ComboBox& addBox (const juce::String& name, const juce::StringArray& items, int selectedIndex);

    ExportContext& context;
    const bool hasPlatformChoice;
    juce::ComboBox& typeBox;
    juce::ComboBox& platformBox;
};
