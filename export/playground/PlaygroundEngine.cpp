#include "export/playground/PlaygroundEngine.h"

#include "dsp/NonFiniteSamples.h"
#include "engine/MidiInbox.h"
#include "services/FileUtil.h"

namespace
{
    constexpr double longestBlockMs = 2000.0;

    bool enterWithin (juce::CriticalSection& lock, double timeoutMs)
    {
        for (const auto end = juce::Time::getMillisecondCounterHiRes() + timeoutMs; ! lock.tryEnter(); juce::Thread::sleep (1))
            if (juce::Time::getMillisecondCounterHiRes() > end)
                return false;

        return true;
    }
}

PlaygroundEngine::PlaygroundEngine()
{
    formatManager.addDefaultFormats();
    pluginMidi.ensureSize (MidiInbox::maxBytesInBlock);
    loadScanCache();
}

PlaygroundEngine::~PlaygroundEngine()
{
    juce::String error;
    unloadPlugin (error);
}

//==============================================================================
bool PlaygroundEngine::loadPluginByIndex (int index, juce::String& error)
{
    const auto types = knownPluginList.getTypes();

    if (juce::isPositiveAndBelow (index, types.size()))
        return load (types[index], "Failed to load plugin", error);

    error = "Invalid plugin index";
    return false;
}

bool PlaygroundEngine::loadPluginFromFile (const juce::File& file, juce::String& error)
{
    if (! isListed (file) && ! addPluginFile (file, error))
        return false;

    const auto type = knownPluginList.getTypeForFile (file.getFullPathName());
    return load (type != nullptr ? *type : juce::PluginDescription(), "Failed to instantiate plugin", error);
}

bool PlaygroundEngine::load (juce::PluginDescription type, const juce::String& standardError, juce::String& error)
{
    if (const auto file = FileUtil::getFile (type.fileOrIdentifier); file != juce::File() && ! file.exists())
    {
        error = "File does not exist: " + file.getFullPathName();
        return false;
    }

    type.fileOrIdentifier = modulePaths.getPathToLoad (FileUtil::getFile (type.fileOrIdentifier)).getFullPathName();
    juce::String reason;

    if (auto instance = formatManager.createPluginInstance (type, currentSampleRate, currentBlockSize, reason))
        return loadInstance (std::move (instance), error);

    error = reason.isNotEmpty() ? reason : standardError;
    return false;
}

bool PlaygroundEngine::loadInstance (std::unique_ptr<juce::AudioPluginInstance> instance, juce::String& error)
{
    prepare (*instance);

    if (! unloadPlugin (error))
    {
        instance->releaseResources();
        return false;
    }

    {
        const juce::ScopedLock noBlockRuns (pluginLock);
        makeRoomFor (*instance);
        pluginInstance = std::move (instance);
    }

    pluginReady = true;
    juce::NullCheckedInvocation::invoke (onPluginLoaded);
    return true;
}

bool PlaygroundEngine::unloadPlugin (juce::String& error)
{
    pluginReady = false;

    if (! enterWithin (pluginLock, longestBlockMs))
    {
        pluginReady = hasPlugin();
        error = getCurrentPluginName() + " does not respond and can't be unloaded. Save your project and restart Vantrel.";
        return false;
    }

    auto old = std::move (pluginInstance);
    pluginLock.exit();

    if (old != nullptr)
        old->releaseResources();

    juce::NullCheckedInvocation::invoke (onPluginUnloaded);
    removal.remove (std::move (old));
    return true;
}

juce::String PlaygroundEngine::getCurrentPluginName() const
{
    return hasPlugin() ? pluginInstance->getName() : juce::String();
}

std::unique_ptr<juce::AudioProcessorEditor> PlaygroundEngine::createPluginEditor()
{
    if (! hasPlugin() || pluginInstance->getActiveEditor() != nullptr || ! pluginInstance->hasEditor())
        return {};

    return std::unique_ptr<juce::AudioProcessorEditor> (pluginInstance->createEditorIfNeeded());
}

//==============================================================================
/** With the channels that the plug-in has chosen: not every one can take others. */
void PlaygroundEngine::prepare (juce::AudioPluginInstance& plugin) const
{
    plugin.setRateAndBufferSizeDetails (currentSampleRate, currentBlockSize);
    plugin.prepareToPlay (currentSampleRate, currentBlockSize);
}

void PlaygroundEngine::makeRoomFor (const juce::AudioPluginInstance& plugin)
{
    pluginBuffer.setSize (juce::jmax (plugin.getTotalNumInputChannels(), plugin.getTotalNumOutputChannels()), currentBlockSize);
}

void PlaygroundEngine::prepareToPlay (double sampleRate, int blockSize)
{
    const juce::ScopedLock noBlockRuns (pluginLock);
    currentSampleRate = sampleRate;
    currentBlockSize = juce::jmax (1, blockSize);

    if (pluginInstance == nullptr)
        return;

    pluginInstance->releaseResources(); // else one that is told the rate first takes itself for prepared
    prepare (*pluginInstance);
    makeRoomFor (*pluginInstance);
}

void PlaygroundEngine::releaseResources()
{
    const juce::ScopedLock noBlockRuns (pluginLock);

    if (pluginInstance != nullptr)
        pluginInstance->releaseResources();
}

void PlaygroundEngine::processBlock (juce::AudioBuffer<float>& buffer, const juce::MidiBuffer& midi) noexcept
{
    if (! pluginReady || buffer.getNumChannels() == 0)
        return;

    const juce::ScopedTryLock nothingChanges (pluginLock);

    if (! nothingChanges.isLocked() || pluginInstance == nullptr)
        return;

    const juce::ScopedNoDenormals noDenormals;

    for (int start = 0; start < buffer.getNumSamples(); start += currentBlockSize) // a device may bring more than it said
        processPiece (buffer, midi, start, juce::jmin (currentBlockSize, buffer.getNumSamples() - start));
}

void PlaygroundEngine::processPiece (juce::AudioBuffer<float>& output, const juce::MidiBuffer& midi, int start, int numSamples) noexcept
{
    const auto numChannels = pluginBuffer.getNumChannels();
    pluginBuffer.setSize (numChannels, numSamples, false, false, true);
    pluginBuffer.clear();
    playSample (juce::jmin (numChannels, pluginInstance->getMainBusNumInputChannels()));

    pluginMidi.clear();
    pluginMidi.addEvents (midi, start, numSamples, -start);
    pluginInstance->processBlock (pluginBuffer, pluginMidi);

    const auto numOutputs = juce::jmin (numChannels, pluginInstance->getMainBusNumOutputChannels());

    if (numOutputs == 0)
        return;

    silenceNonFinite (pluginBuffer);
    const auto mix = pluginMix.load();

    for (int channel = 0; channel < juce::jmin (2, output.getNumChannels()); ++channel)
        output.addFrom (channel, start, pluginBuffer, juce::jmin (channel, numOutputs - 1), 0, numSamples, mix);
}
