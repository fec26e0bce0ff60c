#include "plugin/PluginProcessor.h"

#include "model/IDs.h"
#include "plugin/BundleFiles.h"
#include "plugin/identity/BundleFileNames.h"
#include "plugin/interface/PluginEditor.h"
#include "services/FileUtil.h"
#include "services/TreeFiles.h"

constexpr float silence = 1.0e-7f; // -140 dB

ExportedPluginProcessor::ExportedPluginProcessor()
    : AudioProcessor (BusesProperties().withInput ("Input", juce::AudioChannelSet::stereo())
                                       .withOutput ("Output", juce::AudioChannelSet::stereo()))
{
    loadBundle();

    expansionManager.expansionsFolder = FileUtil::getPluginAppDataDir (getExportCompanyName(), getExportPluginName()).getChildFile ("Expansions");
    expansionManager.expansionsFolder.createDirectory();
    expansionManager.rescan();

    makeCurrent (juce::ValueTree (IDs::PRESET), -1); // for a bundle without any
    selectEmbeddedPreset (0);
    hasSessionChanged = false;
}

ExportedPluginProcessor::~ExportedPluginProcessor()
{
   #if JUCE_LINUX || JUCE_BSD
    // Unless the host lends its own, a plug-in has a message thread to itself here, which may be taking over a session.
    std::optional<juce::MessageManagerLock> messageThreadWaits;

    if (! juce::MessageManager::existsAndIsLockedByCurrentThread())
        messageThreadWaits.emplace();
   #endif

    cancelPendingUpdate();
}

void ExportedPluginProcessor::loadBundle()
{
    const auto folder = getBundleResourceDirectory();

    if (folder == juce::File())
        return;

    guiStateTree = loadValueTree (folder.getChildFile (BundleFileNames::guiState));
    instrumentStateTree = loadValueTree (folder.getChildFile (BundleFileNames::instrumentState));
    images.load (guiStateTree, folder);
}

juce::AudioProcessorEditor* ExportedPluginProcessor::createEditor()
{
    takeOpenedSession(); // its expansion may bring a window of another size
    return new ExportedPluginEditor (*this);
}

//==============================================================================
const juce::String ExportedPluginProcessor::getName() const            { return getExportPluginName(); }
double ExportedPluginProcessor::getTailLengthSeconds() const           { return fxProcessor.getTailSeconds(); }

bool ExportedPluginProcessor::isBusesLayoutSupported (const BusesLayout& layout) const
{
    return layout.getMainInputChannelSet() == juce::AudioChannelSet::stereo()
        && layout.getMainOutputChannelSet() == juce::AudioChannelSet::stereo();
}

void ExportedPluginProcessor::prepareToPlay (double sampleRate, int maximumBlockSize)
{
    const juce::ScopedLock noBlockRuns (getCallbackLock()); // some hosts prepare while they still play
    fxProcessor.prepare (sampleRate, maximumBlockSize);
    hasSeenSignal = false;
}

void ExportedPluginProcessor::releaseResources()
{
    const juce::ScopedLock noBlockRuns (getCallbackLock());
    fxProcessor.reset();
}

void ExportedPluginProcessor::processBlock (juce::AudioBuffer<float>& buffer, juce::MidiBuffer&)
{
    const juce::ScopedNoDenormals noDenormals;

    if (buffer.getNumChannels() == 0 || buffer.getNumSamples() == 0)
        return;

    if (wasInterrupted.exchange (false))
        fxProcessor.reset();

    hasSeenSignal = hasSeenSignal || ! (buffer.getMagnitude (0, buffer.getNumSamples()) <= silence);

    if (hasSeenSignal)
    {
        const auto* host = getPlayHead();
        const auto position = host != nullptr ? host->getPosition() : juce::Optional<juce::AudioPlayHead::PositionInfo>();
        const auto tempo = position.hasValue() ? position->getBpm() : juce::Optional<double>();
        fxProcessor.process (buffer, tempo.hasValue() ? std::optional (*tempo) : std::nullopt);
    }
    else
    {
        buffer.clear();
    }

    updateMeterLevels (buffer);
}

void ExportedPluginProcessor::processBlockBypassed (juce::AudioBuffer<float>& buffer, juce::MidiBuffer&)
{
    wasInterrupted = true;

    if (buffer.getNumChannels() > 0)
        updateMeterLevels (buffer);
}

void ExportedPluginProcessor::updateMeterLevels (const juce::AudioBuffer<float>& buffer) noexcept
{
    const auto getLevel = [&] (int channel)
    {
        return juce::jlimit (-60.0f, 12.0f, juce::Decibels::gainToDecibels (buffer.getMagnitude (channel, 0, buffer.getNumSamples()), -60.0f));
    };

    outputLevelLeft = getLevel (0);
    outputLevelRight = getLevel (juce::jmin (1, buffer.getNumChannels() - 1));
}
