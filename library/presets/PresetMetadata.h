#pragma once

/** How a preset file wants to be listed. */
struct PresetMetadata
{
    /** A file that can't be read is listed by its own name. One that is as it was the last time isn't read again.
        Any thread but the audio thread. */
    static PresetMetadata read (const juce::File&);

    /** The same for whoever knows the file's time and size already. */
    static PresetMetadata read (const juce::File&, juce::Time modificationTime, juce::int64 size);

    /** A preset without a name gets the other one. */
    static PresetMetadata get (const juce::ValueTree& preset, const juce::String& standardName);

    /** "Warm, bright;PAD|warm" gives warm, bright and pad. */
    static juce::StringArray parseTags (const juce::String& text);

    /** "* Lead (5/5)" */
    juce::String getText() const;

    juce::String name; // may be empty
    juce::StringArray tags;
    bool favorite = false;
    int rating = 0; // 0 to 5
};
