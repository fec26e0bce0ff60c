#pragma once

#include "export/dialogs/ExportForm.h"
#include "export/installer/InstallerManifest.h"
#include "widgets/dialogs/FileDialog.h"

/** Makes a Windows installer of what an earlier export has left in its folder. Made for 600 by 500. */
class InstallerBuilderDialog final : public ExportForm
{
public:
    InstallerBuilderDialog (const juce::String& pluginName, const juce::String& companyName,
                            const juce::File& exportFolder,
                            const juce::String& agreementText, ExportPlatform = ExportPlatform::getCurrent());

    void resized() override;

    /** Called with the folder that holds the result. */
    std::function<void (const juce::File&)> showFolder;

private:
    void browseForEula();
    void generateInstaller();
    juce::File getExportDirectory() const;

    /** Empty when all is written; else what the user is told. */
    juce::String writeFiles (const juce::File& manifestFile);
    InstallerManifest createManifest (const juce::File& outputFolder);

    const juce::String company;
    const juce::File givenFolder;

    Field installerName { *this, "installerName", "Installer Name:" };
    Field version { *this, "version", "Version:" };
    Field description { *this, "description", "Description:" };
    Labelled<juce::ToggleButton> desktopShortcut { *this, "shortcuts", "Create Desktop Shortcut:" };
    Labelled<juce::ToggleButton> startMenuEntry { *this, "startMenu", "Create Start Menu Entry:" };
    Field installFolder { *this, "installDir", "Default Install Directory:" };
    Field agreement { *this, "welcome", "EULA Text:" };
    Field agreementFile { *this, "eulaFile", "EULA File (optional):" };
    juce::TextButton browseButton { "Browse..." }, nextButton { "Next" }, buildButton { "Build Shipping Installer" };
    FileDialog fileDialog;
};
