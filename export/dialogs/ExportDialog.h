#pragma once

#include "export/dialogs/ExportForm.h"

/** The whole export in one form: names the plug-in, builds it into a folder on the desktop, and leads to the builders of
    installer and licence agreement. Made for 800 by 600. */
class ExportDialog final : public ExportForm
{
public:
    explicit ExportDialog (juce::ValueTree openProject, ExportPlatform = ExportPlatform::getCurrent());

    void resized() override;

private:
    void performExport();
    void testPlugin();
    void showInstallerBuilder();
    void showEULABuilder();

    std::shared_ptr<ExportContext> createContext (const juce::File& folder);
    void build (const juce::String& boxTitle, std::shared_ptr<ExportContext>,
                std::function<Outcome (const ExportJob&)> work);

    juce::ValueTree project;

    Field company { *this, "company", "Company Name:" };
    Field pluginName { *this, "plugin", "Plugin Name:" };
    Field uniqueID { *this, "uniqueID", "Unique ID:" };
    Labelled<juce::ToggleButton> nativeToggle { *this, "platform", "Platforms:" };
    juce::ToggleButton windowsToggle { "Windows" };
    Labelled<juce::ComboBox> type { *this, "type", "Plugin Type:" };
    Field agreement { *this, "eula", "EULA:" };
    juce::TextButton testButton { "Test Plugin" }, buildButton { "Build Plugin" };
    juce::TextButton installerButton { "Ship / Build Installer" }, agreementButton { "Edit EULA" };
};
