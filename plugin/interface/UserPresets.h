#pragma once

/** The preset files that the user has saved from this plug-in, always in the same order. */
juce::Array<juce::File> findUserPresetFiles();

/** How a preset file wants to be listed. */
struct PresetDisplayMetadata
{
    /** A file that can't be read is listed by its own name. */
    static PresetDisplayMetadata read (const juce::File&);

    /** "* Lead (5/5)" */
    juce::String getText() const;

    juce::String name;
    bool favorite = false;
    int rating = 0; // 0 to 5
};
