#pragma once

#include "export/container/Monolith.h"

namespace Monolith
{

/** Finds chunks in a container. One that is missing, cut off or behind a damaged one is null, invalid or empty. Any thread:
    every search opens the file anew. */
class Reader
{
public:
    void open (const juce::File& container)    { file = container; }

    /** The payload, as a stream that can seek. */
    std::unique_ptr<juce::InputStream> findChunk (ChunkID, juce::int64 id) const;

    auto findInstrument() const                { return findChunk (ChunkID::Instrument, 0); }
    auto findSample (juce::int64 id) const     { return findChunk (ChunkID::Sample, id); }
    auto findImage (juce::int64 id) const      { return findChunk (ChunkID::Image, id); }
    auto findRawData (juce::int64 id) const    { return findChunk (ChunkID::RawData, id); }

    juce::ValueTree getInstrument() const;
    juce::Image getImage (juce::int64 id) const;

private:
    juce::File file;
};

} // namespace Monolith
