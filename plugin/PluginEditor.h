#pragma once

#include "plugin/PluginProcessor.h"

/** The plug-in's window. */
class ExportedPluginEditor final : public juce::AudioProcessorEditor
{
public:
    explicit ExportedPluginEditor (ExportedPluginProcessor&);

    void paint (juce::Graphics&) override;
};
