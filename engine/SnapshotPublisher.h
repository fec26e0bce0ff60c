#pragma once

#include "engine/EngineSnapshot.h"
#include "engine/sampler/SampleLoader.h"
#include "model/Handover.h"
#include "model/InstrumentParameters.h"

/** Follows the instrument on the message thread: whenever the structure of the selected preset changes, it reads the
    sample files that are new and hands the audio thread a fresh EngineSnapshot. */
class SnapshotPublisher final : private InstrumentParameters::Listener,
                                private juce::ValueTree::Listener,
                                private juce::Timer
{
public:
    explicit SnapshotPublisher (InstrumentParameters&);
    ~SnapshotPublisher() override;

    /** Audio thread, once a block. Null without a preset. */
    EngineSnapshot* read() noexcept     { return snapshots.read(); }

    /** Looks at all files afresh and returns when the new snapshot is out. */
    void reload (bool logMissingFiles);

    /** Does what is due: happens by itself ten times a second. Files are read in the background; until they are there a
        sample plays on with the sound it had, if any. */
    void update();

    bool isUpToDate() const noexcept    { return ! isDirty && ! loader.isBusy(); }

private:
    struct Sample // of the selected preset
    {
        juce::String key;               // what the file was found by
        SampleFile file;
        SampleData::Ptr data;
    };

    struct Module
    {
        juce::ValueTree node;
        PresetValues::Ptr values;
    };

    void publish();
    std::vector<SampleFile> findMissingFiles (bool logMissingFiles);
    void takeLoadedFiles (bool cancel);
    void addModules (EngineSnapshot::Layer&, const juce::ValueTree& layerNode, std::vector<Module>& used);
    void followTree();
    void forgetFiles();

    void newInstrumentLoaded() override;
    void presetSelected (int) override;
    void timerCallback() override;

    void valueTreePropertyChanged (juce::ValueTree&, const juce::Identifier&) override;
    void valueTreeChildAdded (juce::ValueTree&, juce::ValueTree&) override;
    void valueTreeChildRemoved (juce::ValueTree&, juce::ValueTree&, int) override;
    void valueTreeChildOrderChanged (juce::ValueTree&, int, int) override;

    InstrumentParameters& instrument;
    juce::ValueTree tree;
    Handover<EngineSnapshot> snapshots;
    SampleLoader loader;
    std::map<const SampleValues*, Sample> samples;
    std::vector<SampleLoader::Result> files;
    std::vector<Module> modules;
    bool isDirty = true;
};
