#include "plugin/interface/PluginEditor.h"

#include "model/IDs.h"

static juce::Rectangle<int> getDesignSize (const juce::ValueTree& gui)
{
    constexpr int largest = 8192; // a damaged file can name any size
    const int width = gui.getProperty (IDs::guiW, gui[IDs::width]), height = gui.getProperty (IDs::guiH, gui[IDs::height]);

    return { width > 0 ? juce::jmin (width, largest) : 800, height > 0 ? juce::jmin (height, largest) : 600 };
}

ExportedPluginEditor::ExportedPluginEditor (ExportedPluginProcessor& plugin)
    : AudioProcessorEditor (plugin), renderer (plugin, plugin.guiStateTree)
{
    const auto size = getDesignSize (plugin.guiStateTree);

    setOpaque (true);
    addAndMakeVisible (renderer);
    setResizable (false, false);
    setResizeLimits (size.getWidth(), size.getHeight(), size.getWidth(), size.getHeight());
    setSize (size.getWidth(), size.getHeight());
}

void ExportedPluginEditor::paint (juce::Graphics& g)    { g.fillAll (juce::Colours::black); }
void ExportedPluginEditor::resized()                    { renderer.setBounds (getLocalBounds()); }
