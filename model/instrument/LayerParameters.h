#pragma once

#include "model/instrument/ChildWrappers.h"
#include "model/instrument/LayerValues.h"
#include "model/instrument/SampleParameters.h"

/** One LAYER node of a preset with its samples. Message thread.
    Follows the tree through its preset, which also tells the listeners. */
class LayerParameters
{
public:
    explicit LayerParameters (juce::ValueTree layer);

    const juce::ValueTree& getNode() const noexcept         { return node; }

    LayerValues& getValues() const noexcept                 { return *values; }
    LayerValues::Ptr getValuesPtr() const noexcept          { return values; }

    juce::String getLayerName() const;
    juce::Range<int> getKeyRange() const;

    int getNumSamples() const noexcept                                      { return samples.size(); }
    SampleParameters* getSampleParameters (int index) const noexcept        { return samples[index]; } // null when out of range
    juce::StringArray getSampleNames() const;

    /** -1 for null, and for a sample of another layer. */
    int indexOf (const SampleParameters*) const;

    // Part of the undo step that is open
    void setKeyRange (juce::Range<int>);
    void addSample (const juce::File&, int rootNote, int keyStart, int keyEnd, int velStart, int velEnd);
    void removeSample (int index);
    void removeAllSamples();
    void moveSampleUp (int index);
    void moveSampleDown (int index);

    /** Every setting but file, keys and velocities; ranges are stretched to the target's length. One undo step. */
    void copyAndPasteSampleSettings (int sourceIndex, int targetIndex);

private:
    friend class PresetParameters;

    void moveSample (int from, int to);

    juce::ValueTree node;
    const LayerValues::Ptr values;
    ChildWrappers<SampleParameters> samples;

    JUCE_DECLARE_WEAK_REFERENCEABLE (LayerParameters)
    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (LayerParameters)
};
