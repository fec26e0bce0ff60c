#pragma once

#include "engine/sampler/SampleData.h"
#include "export/playground/ModulePaths.h"
#include "export/playground/PluginRemoval.h"

/** Plays the VST3 plug-in that is tried out in the Playground, on top of the instrument, and knows which ones there are.
    Message thread, where nothing else is said. Functions with an error text set it when they return false. */
class PlaygroundEngine
{
public:
    PlaygroundEngine();

    /** Scans must have ended, and the audio callback must have been left. */
    ~PlaygroundEngine();

    // The plug-ins that are known

    using ShouldStop = std::function<bool()>;

    /** Worker thread. Looks through the search path; files that haven't changed keep their entries. */
    void scanForVST3Plugins (const ShouldStop& = {});

    /** Worker thread. Looks at one file afresh and saves the list. */
    bool addPluginFile (const juce::File&, juce::String& error, const ShouldStop& = {});

    /** The files in which the last scan found no plug-in, or that crashed or hung. Any thread. */
    juce::StringArray getFailedFileNames() const;

    static juce::File getDefaultScanCacheFile();
    void loadScanCache();
    void saveScanCache(); // any thread

    juce::KnownPluginList knownPluginList;
    juce::FileSearchPath searchPath = juce::VST3PluginFormat().getDefaultLocationsToSearch();
    int examineTimeoutMs = 30000; // for each file

    // On the thread that scans
    std::function<void()> onScanStarted;
    std::function<void (int percent)> onScanProgress;
    std::function<void (int numKnown)> onScanFinished;

    // The plug-in that plays. When another can't be loaded, it stays.

    bool loadPluginByIndex (int index, juce::String& error);

    /** Waits for addPluginFile, unless that has been done since the file last changed. */
    bool loadPluginFromFile (const juce::File&, juce::String& error);

    bool loadInstance (std::unique_ptr<juce::AudioPluginInstance>, juce::String& error);

    /** Gives up when the plug-in doesn't come back from a block. */
    bool unloadPlugin (juce::String& error);

    bool hasPlugin() const noexcept    { return pluginInstance != nullptr; }
    bool isPlaying() const noexcept    { return pluginReady; } // any thread
    juce::String getCurrentPluginName() const;

    /** Null when there is none. It must be gone when onPluginUnloaded returns. */
    std::unique_ptr<juce::AudioProcessorEditor> createPluginEditor();

    std::function<void()> onPluginLoaded, onPluginUnloaded;
    std::atomic<float> pluginMix { 1.0f };

    // The sample that is played into an effect

    /** Any thread. Reads all of it, which may take long; null, with an error text, when it is no sound. */
    static SampleData::Ptr readSampleFile (const juce::File&, juce::String& error, const std::atomic<bool>& cancelled = false);

    void setSample (SampleData::Ptr, const juce::String& name);
    void unloadSample()    { setSample (nullptr, {}); }

    bool hasSample() const noexcept              { return sample != nullptr; }
    juce::String getCurrentSampleName() const    { return sampleName; }
    double getSampleDurationSeconds() const noexcept;
    float getSamplePosition01() const noexcept;

    std::atomic<bool> samplePlaying { false }, sampleLooping { true };
    std::atomic<int> samplePosition { 0 }; // in its own frames
    std::atomic<float> sampleGain { 1.0f };

    // The device's

    void prepareToPlay (double sampleRate, int blockSize);
    void releaseResources(); // any thread

    /** Audio thread. Adds to the first two channels. */
    void processBlock (juce::AudioBuffer<float>&, const juce::MidiBuffer&) noexcept;

private:
    bool isListed (const juce::File&) const;
    bool examine (const juce::File&, juce::String& error, const ShouldStop&);
    bool load (juce::PluginDescription, const juce::String& standardError, juce::String& error);
    void prepare (juce::AudioPluginInstance&) const;
    void makeRoomFor (const juce::AudioPluginInstance&);
    void processPiece (juce::AudioBuffer<float>& output, const juce::MidiBuffer&, int start, int numSamples) noexcept;
    void playSample (int numInputs) noexcept;

    juce::AudioPluginFormatManager formatManager;
    ModulePaths modulePaths;
    PluginRemoval removal;

    juce::CriticalSection listLock; // makes one step of several on the list; never held while a file is examined
    juce::StringArray failedFileNames;

    // The audio thread only tries the two locks, and holds them for a block. Others take them to change what they guard.
    juce::CriticalSection pluginLock;
    std::unique_ptr<juce::AudioPluginInstance> pluginInstance;
    juce::AudioBuffer<float> pluginBuffer;
    juce::MidiBuffer pluginMidi;
    double currentSampleRate = 44100.0;
    int currentBlockSize = 512;
    std::atomic<bool> pluginReady { false }; // else the audio thread leaves the lock alone

    juce::CriticalSection sampleLock;
    SampleData::Ptr sample;
    juce::String sampleName;
    juce::uint32 positionFraction = 0; // of a frame, behind samplePosition; the audio thread's

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (PlaygroundEngine)
};
