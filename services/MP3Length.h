#pragma once

/** The length of an MP3 file in frames of sound, from a walk over its packets; 0 when it has none. The framework guesses
    it from the first packet and the file's size, which is wrong below 32 kHz, at a varying bit rate and before a long tag. */
juce::int64 measureMP3Length (juce::InputStream&);
