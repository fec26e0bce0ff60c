#include "plugin/interface/ExportPresetBrowser.h"

#include "model/IDs.h"
#include "plugin/interface/UserPresets.h"

ExportPresetBrowser::ExportPresetBrowser (ExportedPluginProcessor& plugin) : processor (plugin)    { setOpaque (true); }

void ExportPresetBrowser::loadPresets()
{
    presetFiles = findUserPresetFiles();
    presetNames.clear();

    for (const auto& file : presetFiles)
        presetNames.add (PresetDisplayMetadata::read (file).name);

    const auto current = processor.getCurrentPresetState();
    const auto path = current[IDs::presetSourceFile].toString();
    selectedPresetIndex = juce::File::isAbsolutePath (path) ? presetFiles.indexOf (juce::File (path)) : -1;

    if (selectedPresetIndex < 0)
        selectedPresetIndex = presetNames.indexOf (current[IDs::presetName].toString());
}

void ExportPresetBrowser::paint (juce::Graphics& g) // LATER: the lists and their buttons
{
    g.fillAll (juce::Colour (0xff151a1d));
    g.setColour (juce::Colours::white);
    g.setFont (juce::FontOptions (18.0f, juce::Font::bold));
    g.drawText ("Preset Browser", getLocalBounds(), juce::Justification::centred);
}
