#pragma once

/** A length that a WAV or AIFF file gives one of its parts, as its bytes should be. */
struct ChunkLength
{
    juce::int64 position = 0;
    std::array<juce::uint8, 4> bytes {};
};

/** The lengths of notes, loops and the like that claim more than the rest of the file. The framework's readers reserve what
    they claim, and look for the sound behind them. The length of the sound itself may be anything. */
std::vector<ChunkLength> findOverlongChunks (juce::InputStream&);
