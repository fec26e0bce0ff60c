#pragma once

/** Where an exported instrument has its samples. Any thread but the audio thread. */
struct SampleFolders
{
    /** Gives each sample of the preset the whole path of its file on this computer, an empty one when there is none.

        A bare file name is one of the bundle's. A pack's presets hold the paths of their maker, whose file names are
        looked for in that pack first. */
    void locateSamples (juce::ValueTree preset) const;

    juce::File bundleSamples;
    juce::File expansions; // holds a folder for each pack
};
