#pragma once

#include "model/interface/ControlKinds.h"
#include "plugin/interface/PresetMenu.h"

class GUIRenderer;
class RDropDown;

/** A control of the running interface. */
struct BoundControl
{
    juce::ValueTree node;
    std::unique_ptr<juce::Component> component;
    std::function<void()> follow; // shows where the plug-in stands; null for what has nothing to show
    float opacity = 1.0f;         // of the component as a whole, before that of its layer
    bool isIdle = false;          // greyed out: it does nothing in the preset that sounds
};

/** Makes the controls of one interface and binds them to the plug-in. The controls outlive the loader. */
class ControlLoader
{
public:
    ControlLoader (ExportedPluginProcessor& plugin, GUIRenderer& rendererToUse) : processor (plugin), renderer (rendererToUse) {}

    /** Without a component for what the plug-in doesn't show: lamps, and an effect's keyboards and pads. */
    BoundControl createComponent (const juce::ValueTree& node);

    /** The picture that came with the interface, or else the file that the node names; an invalid image when there is none. */
    static juce::Image findPicture (const ExportedPluginProcessor&, const juce::ValueTree& node, const ImageProperties&);

private:
    using Loader = BoundControl (ControlLoader::*) (const juce::ValueTree&);

    BoundControl loadKnob (const juce::ValueTree&);
    BoundControl loadFader (const juce::ValueTree&);
    BoundControl loadButton (const juce::ValueTree&);
    BoundControl loadLabel (const juce::ValueTree&);
    BoundControl loadDropDown (const juce::ValueTree&);
    BoundControl loadMeter (const juce::ValueTree&);
    BoundControl loadVUMeter (const juce::ValueTree&);
    BoundControl loadMidiMeter (const juce::ValueTree&);
    BoundControl loadKeyboard (const juce::ValueTree&);
    BoundControl loadDrumPad (const juce::ValueTree&);
    BoundControl loadSpectrumAnalyzer (const juce::ValueTree&);
    BoundControl loadVisualEQ (const juce::ValueTree&);
    BoundControl loadVendorButton (const juce::ValueTree&);
    BoundControl loadStaticImage (const juce::ValueTree&);
    BoundControl loadTabbedContainer (const juce::ValueTree&);
    BoundControl loadPanelContainer (const juce::ValueTree&);

    BoundControl bindSlider (const juce::ValueTree&, std::unique_ptr<juce::Slider>);
    BoundControl bindPresetSelector (const juce::ValueTree&, std::unique_ptr<RDropDown>);
    BoundControl bindExpansionSelector (const juce::ValueTree&, std::unique_ptr<juce::ComboBox>);
    BoundControl bindChoices (const juce::ValueTree&, std::unique_ptr<juce::ComboBox>);

    juce::Image findPicture (const juce::ValueTree& node, const ImageProperties&);
    std::function<float()> createLevelSource (const juce::ValueTree&) const;

    ExportedPluginProcessor& processor;
    GUIRenderer& renderer;
    std::map<std::pair<juce::String, juce::String>, juce::Image> pictures; // by name and path: most controls share theirs
    std::shared_ptr<const PresetMenu> presetMenu; // made for the first selector: it reads every preset file
};
