#pragma once

/** The user's sample library on disk. Nothing here reaches outside it, whatever name is typed. */
class SampleLibrary
{
public:
    enum class Outcome { done, nameTaken, failed };

    /** Makes its folder and those of the six categories when they are missing. */
    SampleLibrary();

    /** The root counts too. */
    bool contains (const juce::File&) const;

    /** Where files go when this folder is gone. */
    juce::File getFallbackFolder (const juce::File& folder) const;

    /** "Samples", "Samples / Drums/Kicks"; empty for what is no folder. */
    juce::String describe (const juce::File& folder) const;

    /** Those directly in the folder, by name. */
    static juce::Array<juce::File> findAudioFiles (const juce::File& folder);

    struct Copies
    {
        juce::Array<juce::File> made, failed; // failed: the originals, of which nothing was left behind
    };

    /** Copies the audio files among them, under numbered names where need be. */
    static Copies copyInto (const juce::File& folder, const juce::Array<juce::File>&);

    Outcome createFolder (const juce::File&) const;
    Outcome move (const juce::File& item, const juce::File& target) const;

    /** For good, with all that is in it. */
    bool remove (const juce::File& item) const;

    const juce::File root;
};
