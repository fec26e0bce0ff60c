#pragma once

#include "plugin/interface/GUIRenderer.h"
#include "widgets/DialogOwner.h"
#include "widgets/KeyboardInput.h"
#include "widgets/WindowEventWatch.h"

/** The plug-in's window: the designed interface, always in its own size. */
class ExportedPluginEditor final : public juce::AudioProcessorEditor
{
public:
    explicit ExportedPluginEditor (ExportedPluginProcessor&);

    void paint (juce::Graphics&) override;
    void resized() override;

    GUIRenderer renderer;

private:
    WindowEventWatch eventWatch { *this };
    KeyboardInput keyboardInput;
    DialogOwner dialogOwner { *this };
};
