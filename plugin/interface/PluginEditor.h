#pragma once

#include "plugin/interface/GUIRenderer.h"

/** The plug-in's window: the designed interface, always in its own size. */
class ExportedPluginEditor final : public juce::AudioProcessorEditor
{
public:
    explicit ExportedPluginEditor (ExportedPluginProcessor&);

    void paint (juce::Graphics&) override;
    void resized() override;

    GUIRenderer renderer;
};
