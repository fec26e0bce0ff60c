#include "export/dialogs/InstallerBuilderDialog.h"

#include "export/ExportDestination.h"
#include "export/TextFiles.h"
#include "export/installer/InstallerBuilder.h"
#include "services/FileCopy.h"
#include "services/FileUtil.h"
#include "services/FolderOpening.h"
#include "services/web/WebAddress.h"

namespace
{
    constexpr auto boxTitle = "Build Installer";
    constexpr auto innoSetupPage = "https://jrsoftware.org/isdl.php";

    struct BuildResult
    {
        enum { installer, scriptOnly, nothing } made;
        juce::String output;
    };

    BuildResult runBuilder (const InstallerBuilder& builder)
    {
        juce::String output, ignored;

        if (builder.run ("windows", true, output))
            return { BuildResult::installer, output };

        const auto hasScript = ! builder.shouldStop() && builder.run ("windows", false, ignored);
        return { hasScript ? BuildResult::scriptOnly : BuildResult::nothing, output };
    }

    juce::String describe (const BuildResult& result, const InstallerBuilder& builder)
    {
        if (result.made == BuildResult::nothing)
            return "Installer build failed:\n" + result.output;

        if (result.made == BuildResult::scriptOnly)
            return "Inno Setup was not available, so Vantrel generated the installer script instead:\n"
                 + builder.getProduct (".iss").getFullPathName()
                 + "\n\nInstall Inno Setup 6 from " + innoSetupPage + ", then run Generate Installer again.";

        const auto setup = builder.getProduct ("-Windows-Setup.exe");
        return setup.exists() ? "Installer created:\n" + setup.getFullPathName()
                              : "Installer created in:\n" + builder.outputFolder.getFullPathName();
    }
}

InstallerBuilderDialog::InstallerBuilderDialog (const juce::String& pluginName, const juce::String& companyName,
                                                const juce::File& exportFolder,
                                                const juce::String& agreementText, ExportPlatform exportPlatform)
    : ExportForm ("Ship / Installer Builder", 18.0f, std::move (exportPlatform)), showFolder (openFolderInFileBrowser),
      company (companyName.trim().isEmpty() ? "Your Company" : companyName.trim()), givenFolder (exportFolder)
{
    const auto name = pluginName.trim().isEmpty() ? "My Plugin" : pluginName.trim();
    installerName->setText (name);
    version->setText (InstallerManifest::firstVersion);
    description->setText ("Install " + name);
    installFolder->setText (InstallerManifest::programFilesFolder);

    makeMultiLine (agreement.control);
    agreement->setText (agreementText.trim().isNotEmpty()
                            ? agreementText
                            : "Welcome to the " + name + " installer.\n\nThis will install " + name + " on your system.");

    for (auto* toggle : { &desktopShortcut.control, &startMenuEntry.control })
        toggle->setToggleState (true, juce::dontSendNotification);

    addButton (browseButton, [this] { browseForEula(); });
    addButton (buildButton, [this] { generateInstaller(); });
    addButton (nextButton, [this]
    {
        showOutcome ("Next Step",
                     { true, "Advanced installer options coming soon: file associations, custom scripts, etc." });
    });
}

void InstallerBuilderDialog::resized()
{
    auto area = placeTitle();
    auto right = area.removeFromTop (3 * 64);
    auto left = right.removeFromLeft (right.getWidth() / 2 - 10);
    right.removeFromLeft (10);

    for (auto* field : { &installerName, &version, &description })
        field->place (left);

    desktopShortcut.place (right);
    startMenuEntry.place (right);
    installFolder.place (right);

    constexpr int besideAgreement = 34 + 64 + 10 + 30; // its caption and gap, the file's row, a gap, the buttons
    agreement.place (area, juce::jlimit (0, 80, area.getHeight() - besideAgreement));
    agreementFile.place (area);
    auto row = agreementFile->getBounds();
    browseButton.setBounds (row.removeFromRight (100));
    agreementFile->setBounds (row.withTrimmedRight (10));

    area.removeFromTop (10);
    placeButtons (area.removeFromTop (30), { { &cancelButton, 90 }, { &nextButton, 90 }, { &buildButton, 200 } });
}

void InstallerBuilderDialog::browseForEula()
{
    fileDialog.open ("Select EULA File", {}, "*.txt;*.rtf", [this] (const juce::File& file)
    {
        agreementFile->setText (file.getFullPathName());
    });
}

juce::File InstallerBuilderDialog::getExportDirectory() const
{
    return givenFolder.exists() ? givenFolder : getDesktopFolder();
}

InstallerManifest InstallerBuilderDialog::createManifest (const juce::File& outputFolder)
{
    const auto name = installerName->getText();

    InstallerManifest manifest;
    manifest.productName = name;
    manifest.productVersion = version->getText();
    manifest.manufacturer = company;
    manifest.eula = getInstallerBaseName (name) + "-EULA.txt";
    manifest.readme = getInstallerBaseName (name) + "-Install-Notes.txt";
    manifest.windowsDefaultDir = installFolder->getText();

    for (const auto& [type, ending] : { std::pair { "vst3", "_VST3.zip" }, { "vst3", ".vst3" }, { "clap", ".clap" },
                                        { "support", "_Data" } })
    {
        const auto source = getExportDirectory().getChildFile (getExportFileName (name) + ending);

        if (! source.exists())
            continue;

        manifest.payloads.push_back ({ { "type", type }, { "windowsSource", getSourcePath (source, outputFolder) } });

        if (juce::String (type) == "support")
            manifest.payloads.back().emplace_back ("windowsDestination", getWindowsDataDestination (name, company));
    }

    return manifest;
}

juce::String InstallerBuilderDialog::writeFiles (const juce::File& manifestFile)
{
    const auto exportFolder = getExportDirectory(), folder = manifestFile.getParentDirectory();

    if (! exportFolder.isDirectory())
        return "Export the plugin first. Vantrel could not find the export folder:\n" + exportFolder.getFullPathName();

    if (const auto result = folder.createDirectory(); result.failed())
        return "Could not create installer output folder:\n" + result.getErrorMessage();

    const auto manifest = createManifest (folder);
    const auto chosen = FileUtil::getFile (agreementFile->getText()), eula = folder.getChildFile (manifest.eula);

    // Else the installer would show an older agreement.
    if (! (chosen.existsAsFile() ? replaceWithCopy (chosen, eula) : writeTextFile (eula, agreement->getText()))
         || ! writeTextFile (folder.getChildFile (manifest.readme), description->getText()))
        return "Could not write the EULA and the install notes into:\n" + folder.getFullPathName();

    if (manifest.payloads.empty())
        return "No exported VST3, CLAP, or data payload was found in:\n" + exportFolder.getFullPathName()
             + "\n\nExport the plugin first, then build the installer.";

    if (! writeTextFile (manifestFile, manifest.toJson()))
        return "Could not write installer manifest:\n" + manifestFile.getFullPathName();

    return {};
}

void InstallerBuilderDialog::generateInstaller()
{
    const auto folder = getExportDirectory().getChildFile ("Installers/build/windows");
    const auto manifest = folder.getChildFile (getInstallerBaseName (installerName->getText()) + "-PluginInstaller.json");
    const InstallerBuilder builder { platform, InstallerBuilder::findScript (platform), manifest, folder, {},
                                     "Could not start the installer builder." };

    if (const auto error = writeFiles (manifest); error.isNotEmpty() || builder.script == juce::File())
    {
        showOutcome (boxTitle,
                     { false, error.isNotEmpty() ? error : "Could not find Scripts/installers/build_installer.py." });
        return;
    }

    buildButton.setEnabled (false);
    buildButton.setButtonText ("Building...");

    const auto work = [builder] (const BackgroundJobs::ShouldStop& shouldStop)
    {
        auto stoppable = builder;
        stoppable.shouldStop = shouldStop;
        return runBuilder (stoppable);
    };

    jobs.start ("Installer builder", work, [this, builder] (const BuildResult& result)
    {
        if (result.made == BuildResult::scriptOnly)
            openWebAddress (innoSetupPage);

        if (result.made != BuildResult::nothing)
            showFolder (builder.outputFolder);

        buildButton.setEnabled (true);
        buildButton.setButtonText ("Generate Installer");
        showOutcome (boxTitle, { result.made == BuildResult::installer, describe (result, builder) });
    });
}
