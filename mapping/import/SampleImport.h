#pragma once

class LayerParameters;
class PresetParameters;

/** Turns sound files into samples of a layer, each on the one key that is its root. */
class SampleImport
{
public:
    /** One undo step. Without a layer the preset gets its first one. The layer's key range grows to hold the new samples,
        and a preset's first sample switches its synthesiser off, so that they are heard. Returns the files that were left
        out because they can't be read. */
    juce::Array<juce::File> importFiles (const juce::Array<juce::File>&, PresetParameters&, LayerParameters*);

    /** The text of the one message about those. */
    static juce::String describeUnreadable (const juce::Array<juce::File>&);

private:
    int lastAssignedRoot = 60; // where files of unknown pitch start in an empty layer
};
