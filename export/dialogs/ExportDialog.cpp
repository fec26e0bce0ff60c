#include "export/dialogs/ExportDialog.h"

#include "export/ExportDestination.h"
#include "export/ExportObstacle.h"
#include "export/bundle/PluginInstall.h"
#include "export/bundle/PrebuiltTemplate.h"
#include "export/bundle/WindowsPackage.h"
#include "export/compile/CompileExporter.h"
#include "export/dialogs/EULABuilderDialog.h"
#include "export/dialogs/InstallerBuilderDialog.h"
#include "model/IDs.h"
#include "projects/ProjectAgreement.h"

namespace
{
    enum TypeItem { instrumentItem = 1, effectItem, synthItem };

    juce::String orElse (const juce::String& text, const char* otherwise)    { return text.isNotEmpty() ? text : otherwise; }

    bool buildNativePlugin (const ExportJob& job, juce::String& error)
    {
        if (findPrebuiltVST3Template (job.context.pluginType, job.platform) != juce::File())
            return exportPrebuiltPlugin (job, error);

        auto config = CompileExporter::ExportConfig::createFor (job.context);
        config.installs = false; // with all others, at the end
        CompileExporter exporter (job);
        const auto isBuilt = exporter.exportPlugin (config);
        error = exporter.lastError;
        return isBuilt;
    }

    bool buildWindowsPlugin (const ExportJob& job, juce::String& error)
    {
        const auto& context = job.context;
        VantrelPluginInfo::Data info;
        info.init (context.pluginName, context.companyName, context.uniqueCode);

        // Both bundles have the same name.
        const auto folder = context.exportMac ? context.outputDirectory.getChildFile ("Windows") : context.outputDirectory;
        return exportVST3FromStandalone (job, folder, info, error);
    }

    /** Empty when all went well. */
    juce::String buildChosenPlugins (const ExportJob& job)
    {
        const auto& context = job.context;

        if (! context.exportMac && ! context.exportWindows)
            return "No platform is chosen.";

        auto error = findExportObstacle (context, job.platform);

        if (error.isNotEmpty() || ! prepareDestinationForExport (context, job.platform, error))
            return error;

        if ((! context.exportWindows || buildWindowsPlugin (job, error))
             && (! context.exportMac || buildNativePlugin (job, error)))
        {
            Replacements installed;
            installExportedPlugins (job, installed);

            if (! job.shouldStop())
            {
                installed.keep();
                removeReplacedExport (context);
                return {};
            }
        }

        removeUnfinishedExport (context);
        return orElse (error, "Export cancelled");
    }
}

ExportDialog::ExportDialog (juce::ValueTree openProject, ExportPlatform exportPlatform)
    : ExportForm ("Build Plugin", 18.0f, std::move (exportPlatform)), project (std::move (openProject))
{
    const auto instrument = project.getChildWithName (IDs::INSTRUMENT);
    company->setText (orElse (instrument[IDs::companyName], "Your Company Name"));
    pluginName->setText (orElse (instrument[IDs::instrumentName], "My Plugin"));
    uniqueID->setText (orElse (instrument[IDs::uniqueCode], "MyP1"));

    nativeToggle->setButtonText (platform.getBundleSystem());
    nativeToggle->setToggleState (! platform.isWindows, juce::dontSendNotification);
    windowsToggle.setToggleState (platform.isWindows, juce::dontSendNotification);
    addAndMakeVisible (windowsToggle);

    type->addItemList ({ "Instrument", "Effect", "Synth" }, instrumentItem);
    type->setSelectedId (instrumentItem);

    makeMultiLine (agreement.control);
    agreement->setText (orElse (getProjectAgreement (project), "Enter your End User License Agreement here..."));

    addButton (testButton, [this] { testPlugin(); });
    addButton (buildButton, [this] { performExport(); });
    addButton (installerButton, [this] { showInstallerBuilder(); });
    addButton (agreementButton, [this] { showEULABuilder(); });
}

void ExportDialog::resized()
{
    auto area = placeTitle();
    auto right = area.removeFromTop (3 * 64);
    auto left = right.removeFromLeft (right.getWidth() / 2 - 10);
    right.removeFromLeft (10);

    for (auto* field : { &company, &pluginName, &uniqueID })
        field->place (left);

    nativeToggle.place (right);
    auto toggles = nativeToggle->getBounds();
    nativeToggle->setBounds (toggles.removeFromLeft (toggles.getWidth() / 2));
    windowsToggle.setBounds (toggles);
    type.place (right);

    agreement.place (area, 100);
    area.removeFromTop (10);
    placeButtons (area.removeFromTop (30), { { &cancelButton, 90 }, { &agreementButton, 110 }, { &installerButton, 180 },
                                             { &buildButton, 120 }, { &testButton, 120 } });
}

std::shared_ptr<ExportContext> ExportDialog::createContext (const juce::File& folder)
{
    auto context = ExportContext::createFor (project);
    context->pluginName = pluginName->getText().trim();
    context->companyName = company->getText().trim();
    context->uniqueCode = uniqueID->getText();
    context->pluginType = type->getSelectedId() == effectItem ? PluginType::effect : PluginType::instrument;
    context->exportMac = nativeToggle->getToggleState();
    context->exportWindows = windowsToggle.getToggleState();
    context->outputDirectory = folder;
    return context;
}

void ExportDialog::build (const juce::String& boxTitle, std::shared_ptr<ExportContext> context,
                          std::function<Outcome (const ExportJob&)> work)
{
    const auto setBusy = [this] (bool isBusy)
    {
        for (auto* button : { &testButton, &buildButton, &installerButton })
            button->setEnabled (! isBusy);
    };

    setBusy (true);

    runInBackground (std::move (context), std::move (work), [this, boxTitle, setBusy] (const Outcome& outcome)
    {
        setBusy (false);
        showOutcome (boxTitle, outcome);
    });
}

void ExportDialog::performExport()
{
    if (auto instrument = project.getChildWithName (IDs::INSTRUMENT); instrument.isValid())
        instrument.setProperty (IDs::instrumentName, pluginName->getText(), nullptr)
                  .setProperty (IDs::companyName, company->getText(), nullptr)
                  .setProperty (IDs::uniqueCode, uniqueID->getText(), nullptr);

    build ("Export", createContext (getDesktopFolder()), [note = getGatekeeperNote()] (const ExportJob& job) -> Outcome
    {
        if (const auto error = buildChosenPlugins (job); error.isNotEmpty())
            return { false, "VST3 export failed - check logs.\n\n" + error };

        auto text = "Plugin build exported to " + job.context.outputDirectory.getFullPathName();

        for (const auto& warning : job.summary.warnings)
            text << "\n\n" << warning;

        return { true, text + note };
    });
}

void ExportDialog::testPlugin()
{
    build ("Test Plugin", createContext (getDesktopFolder ("VantrelTest")), [] (const ExportJob& job) -> Outcome
    {
        auto config = CompileExporter::ExportConfig::createFor (job.context);
        config.installs = false;
        CompileExporter exporter (job);

        if (exporter.exportPlugin (config))
        {
            const auto bundle = config.outputDirectory.getChildFile (getExportFileName (config.pluginName) + ".vst3");
            return { true, "Plugin built and copied to:\n" + bundle.getFullPathName()
                     + "\n\nYou can now test it in your DAW." };
        }

        const auto* what = exporter.lastError.startsWith ("Failed to start") ? "Could not start build process."
                                                                             : "Build failed - check console output.";
        return { false, what + ("\n\n" + exporter.lastError) };
    });
}

void ExportDialog::showInstallerBuilder()
{
    launch (std::make_unique<InstallerBuilderDialog> (pluginName->getText(), company->getText(), getDesktopFolder(),
                                                      agreement->getText(), platform),
            "Installer Builder", 600, 500);
}

void ExportDialog::showEULABuilder()
{
    auto builder = std::make_unique<EULABuilderDialog> (project);

    builder->onSaved = [dialog = SafePointer<ExportDialog> (this)] (const juce::String& text)
    {
        if (dialog != nullptr)
            dialog->agreement->setText (text);
    };

    launch (std::move (builder), "EULA Builder", 700, 600);
}
