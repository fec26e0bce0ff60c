#pragma once

/** Opens a sound that may come from anywhere, to be read once from its start to its end: a FLAC file falls silent when the
    reader jumps. Null when it is no sound, or says absurd things of itself. Any thread. */
std::unique_ptr<juce::AudioFormatReader> openSound (std::unique_ptr<juce::InputStream>);
std::unique_ptr<juce::AudioFormatReader> openSound (const juce::File&);

/** The length as projects store it. */
int countFrames (const juce::AudioFormatReader&);

/** Whether the file has the head of a WAV or AIFF sound, but nothing to play. */
bool isEmptySound (const juce::File&);

/** Whether the file is a sound at all, even an empty one: what a stranger's project calls a sample may be any file of the user's. */
bool isSound (const juce::File&);
