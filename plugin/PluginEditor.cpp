#include "plugin/PluginEditor.h"

ExportedPluginEditor::ExportedPluginEditor (ExportedPluginProcessor& plugin)
    : AudioProcessorEditor (plugin)
{
    const auto& design = plugin.guiStateTree;
    setSize (design.getProperty ("guiW", design.getProperty ("width", 800)),
             design.getProperty ("guiH", design.getProperty ("height", 600)));
}

void ExportedPluginEditor::paint (juce::Graphics& g)    { g.fillAll (juce::Colours::black); }
