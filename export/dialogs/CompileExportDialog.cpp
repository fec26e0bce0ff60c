#include "export/dialogs/CompileExportDialog.h"

#include "export/compile/CompileExporter.h"

CompileExportDialog::CompileExportDialog (juce::ValueTree project, juce::Array<juce::File> samples,
                                          ExportPlatform exportPlatform)
    : ExportForm ("Export Plugin", 20.0f, std::move (exportPlatform)), projectState (std::move (project)),
      sampleFiles (std::move (samples))
{
    pluginName->setText ("MyPlugin");
    company->setText ("Feldmark");

    for (auto* toggle : { &instrumentToggle, &effectToggle })
    {
        toggle->setRadioGroupId (1);
        addAndMakeVisible (toggle);
    }

    instrumentToggle.setToggleState (true, juce::dontSendNotification);
    addButton (exportButton, [this] { startExport(); });
    addChildComponent (progressBar);
    status.setJustificationType (juce::Justification::centred);
    addAndMakeVisible (status);
    setSize (400, 350);
}

void CompileExportDialog::paint (juce::Graphics& g)    { g.fillAll (juce::Colour (0xff2d2d2d)); }

void CompileExportDialog::resized()
{
    auto area = placeTitle();
    const auto takeRow = [&area] (int gap, int height) { return area.removeFromTop (gap + height).withTrimmedTop (gap); };

    for (auto* field : { &pluginName, &company })
    {
        auto row = takeRow (10, 30);
        field->label.setBounds (row.removeFromLeft (100));
        field->control.setBounds (row);
    }

    instrumentToggle.setBounds (takeRow (20, 25));
    effectToggle.setBounds (takeRow (0, 25));
    progressBar.setBounds (takeRow (20, 20));
    status.setBounds (takeRow (10, 25));

    auto buttons = area.withTrimmedTop (10).withHeight (35); // reaches into the margin
    exportButton.setBounds (buttons.removeFromLeft (buttons.getWidth() / 2 - 5));
    cancelButton.setBounds (buttons.withTrimmedLeft (10));
}

void CompileExportDialog::startExport()
{
    exportButton.setEnabled (false);
    progressBar.setVisible (true);

    const auto context = ExportContext::createFor (projectState);
    context->pluginName = pluginName->getText().trim().replaceCharacter (' ', '_');
    context->companyName = company->getText().trim();
    context->pluginType = instrumentToggle.getToggleState() ? PluginType::instrument : PluginType::effect;
    context->outputDirectory = getDesktopFolder();

    auto config = CompileExporter::ExportConfig::createFor (*context);
    config.sampleFiles = sampleFiles;

    const auto showProgress = [dialog = SafePointer<CompileExportDialog> (this)] (float fraction,
                                                                                  const juce::String& text)
    {
        juce::MessageManager::callAsync ([dialog, fraction, text]
        {
            if (auto* shown = dialog.getComponent())
            {
                shown->progress = fraction;
                shown->status.setText (text, juce::dontSendNotification);
            }
        });
    };

    runInBackground (context, [config, showProgress] (const ExportJob& job) -> Outcome
    {
        CompileExporter exporter (job);
        exporter.progressCallback = showProgress;

        if (exporter.exportPlugin (config))
            return { true, job.summary.warnings.joinIntoString ("\n") };

        return { false, exporter.lastError };
    }, [this] (const Outcome& outcome) { exportEnded (outcome); });
}

void CompileExportDialog::exportEnded (const Outcome& outcome)
{
    exportButton.setEnabled (true);

    if (! outcome.succeeded)
    {
        status.setText ("Export failed: " + outcome.text, juce::dontSendNotification);
        showOutcome ("Export Failed", outcome);
        return;
    }

    const auto hasWarnings = outcome.text.isNotEmpty();
    status.setText (hasWarnings ? "Export complete!\n\n" + outcome.text
                                : "Export complete! Plugin saved to Desktop/VantrelExports",
                    juce::dontSendNotification);

    const auto notes = hasWarnings ? outcome.text : "The plugin has also been installed to your VST3 folder.";
    showOutcome ("Export Complete", { true, "Plugin exported successfully!\n\nLocation: Desktop/VantrelExports\n\n"
                                            + notes + getGatekeeperNote() });
}
