#pragma once

#include "plugin/PluginProcessor.h"

/** Lists the user's presets over the whole window. */
class ExportPresetBrowser final : public juce::Component
{
public:
    explicit ExportPresetBrowser (ExportedPluginProcessor&);

    /** Reads the presets anew and selects the one that sounds. */
    void loadPresets();

    // LATER: declared only, until the detail fields are built.
    void updateSelectedPresetDetails();
    void saveSelectedPresetMetadata();

    std::function<void (juce::String presetName)> onPresetLoaded;
    std::function<void()> onPresetsChanged; // files were written or deleted

    juce::Array<juce::File> presetFiles;
    juce::StringArray presetNames;
    int selectedPresetIndex = -1;

    void paint (juce::Graphics&) override;
    void mouseDown (const juce::MouseEvent&) override    { setVisible (false); } // it may cover the button that opened it

private:
    ExportedPluginProcessor& processor;
};
