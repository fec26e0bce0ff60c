#pragma once

#include "dsp/AudioSettings.h"
#include "engine/SnapshotPublisher.h"
#include "engine/voices/NoteAllocator.h"
#include "engine/voices/PresetControls.h"

/** Plays the samples of the selected preset. */
class SamplerProcessor final : private voices::NotePlayer
{
public:
    SamplerProcessor (InstrumentParameters&, SnapshotPublisher&);
    ~SamplerProcessor() override;

    /** Message thread. Takes an INSTRUMENT; a lone PRESET is played from a copy, an invalid tree means silence. */
    void loadPreset (juce::ValueTree instrument);

    /** Message thread. Returns when all samples of the selected preset are in memory. */
    void reloadSamples();

    /** Of all presets and layers, in the order of the tree. */
    std::vector<SampleParameters*> getAllSampleParams() const;
};
