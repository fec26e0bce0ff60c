#include "plugin/PluginProcessor.h"

#include "plugin/BundleFiles.h"
#include "plugin/PluginEditor.h"
#include "services/TreeFiles.h"

ExportedPluginProcessor::ExportedPluginProcessor()
    : AudioProcessor (BusesProperties().withInput ("Input", juce::AudioChannelSet::stereo())
                                       .withOutput ("Output", juce::AudioChannelSet::stereo()))
{
    const auto folder = getBundleResourceDirectory();
    guiStateTree = loadValueTree (folder.getChildFile ("GUIState.xml"));
    instrumentStateTree = loadValueTree (folder.getChildFile ("InstrumentState.xml"));
}

ExportedPluginProcessor::~ExportedPluginProcessor() = default;

const juce::String ExportedPluginProcessor::getName() const    { return getExportPluginName(); }

bool ExportedPluginProcessor::isBusesLayoutSupported (const BusesLayout& layout) const
{
    return layout.getMainInputChannelSet() == juce::AudioChannelSet::stereo()
        && layout.getMainOutputChannelSet() == juce::AudioChannelSet::stereo();
}

juce::AudioProcessorEditor* ExportedPluginProcessor::createEditor()    { return new ExportedPluginEditor (*this); }

void ExportedPluginProcessor::prepareToPlay (double sampleRate, int maximumBlockSize)    { fxProcessor.prepare (sampleRate, maximumBlockSize); }
void ExportedPluginProcessor::releaseResources() {}
void ExportedPluginProcessor::processBlock (juce::AudioBuffer<float>&, juce::MidiBuffer&) {}
double ExportedPluginProcessor::getTailLengthSeconds() const    { return 0.0; }
void ExportedPluginProcessor::updateMeterLevels (const juce::AudioBuffer<float>&) noexcept {}
void ExportedPluginProcessor::getStateInformation (juce::MemoryBlock&) {}
void ExportedPluginProcessor::setStateInformation (const void*, int) {}

void ExportedPluginProcessor::setParameterValue (const juce::String&, float) {}
float ExportedPluginProcessor::getParameterValue (const juce::String&, float defaultValue) const    { return defaultValue; }

juce::ValueTree ExportedPluginProcessor::getCurrentPresetState() const                             { return currentPresetState; }
juce::ValueTree ExportedPluginProcessor::getEmbeddedPresetTree (int) const                         { return {}; }
juce::ValueTree ExportedPluginProcessor::resolvePresetPayload (const juce::ValueTree& tree) const    { return tree; }
void ExportedPluginProcessor::selectEmbeddedPreset (int) {}
void ExportedPluginProcessor::loadPreset (const juce::File&) {}
bool ExportedPluginProcessor::applyPresetTree (const juce::ValueTree&, int, const juce::String&, int, int, const juce::File&)    { return false; }
bool ExportedPluginProcessor::saveUserPreset (const juce::String&, const juce::String&, const juce::String&, const juce::String&)    { return false; }
bool ExportedPluginProcessor::saveCurrentPresetChanges (const juce::String&, const juce::String&, const juce::String&, const juce::String&, bool, int)    { return false; }
void ExportedPluginProcessor::loadExpansion (int) {}
bool ExportedPluginProcessor::loadExpansionPreset (int)    { return false; }
