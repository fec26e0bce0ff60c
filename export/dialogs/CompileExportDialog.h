#pragma once

#include "export/dialogs/ExportForm.h"

/** Compiles the project's plug-in into a folder on the desktop, and shows how far that is. */
class CompileExportDialog final : public ExportForm
{
public:
    CompileExportDialog (juce::ValueTree project, juce::Array<juce::File> samples,
                         ExportPlatform = ExportPlatform::getCurrent());

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void startExport();
    void exportEnded (const Outcome&);

    const juce::ValueTree projectState;
    const juce::Array<juce::File> sampleFiles;

    Field pluginName { *this, "plugin", "Plugin Name:" };
    Field company { *this, "company", "Company:" };
    juce::ToggleButton instrumentToggle { "Instrument (Synth)" }, effectToggle { "Effect (FX)" };
    juce::TextButton exportButton { "Export" };
    double progress = 0.0;
    juce::ProgressBar progressBar { progress };
    juce::Label status { "status" };
};
