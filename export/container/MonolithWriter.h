#pragma once

#include "export/container/Monolith.h"

namespace Monolith
{

struct ExportSettings
{
    enum Format { wav, flac, oggVorbis };

    int bitsPerSample = 24;
    int format = flac;
    bool skipsMissingSamples = false; // and files that are no sounds
};

/** Adds chunks to a container. Sounds are encoded straight into the file; a chunk that fails is taken out again. One thread. */
class Writer
{
public:
    /** The key is the first chunk's scrambler state. */
    void open (const juce::File&, juce::uint32 key, bool keepExisting);

    bool addChunk (ChunkID, juce::int64 id, const void* data, size_t size);
    bool addRawData (juce::int64 id, const void* data, size_t size)
    {
        return addChunk (ChunkID::RawData, id, data, size);
    }

    bool addInstrument (const juce::ValueTree& project);
    bool addImage (juce::int64 id, const juce::Image&);

    /** These two go by the hash of their path. */
    bool addImage (const juce::String& path);
    bool addSample (const juce::String& path, juce::AudioFormat&, int bitsPerSample);

    /** Each file once. errorText names the sample when it is to blame, else the reason follows what it said.
        When the container holds a copy of the project with other paths, pass that too: its paths then give the ids. */
    bool addInstrumentSamples (const juce::ValueTree& project, juce::String& errorText, const ExportSettings&,
                               const juce::ValueTree& storedCopy = {});

    /** The sound in another format, at 24 bits. The container stays as it is. */
    static bool convertAudio (const juce::File& source, juce::MemoryBlock& result, juce::AudioFormat&);

    /** Asked while a sound is encoded, which then fails. */
    std::function<bool()> shouldStop;

    /** Told from 0 to 1 while an instrument's samples are added. */
    std::function<void (double)> showProgress;

    /** For the end of an error text: why the file refused the last chunk; empty when it took it. */
    juce::String getReason() const    { return refusal.isEmpty() ? juce::String() : ": " + refusal; }

private:
    using WritePayload = std::function<bool (std::unique_ptr<juce::OutputStream>)>;
    bool addChunk (ChunkID, juce::int64 id, const WritePayload&);
    bool addSound (juce::int64 id, const juce::File& source, juce::AudioFormat&, int bitsPerSample);

    juce::File file;
    juce::uint32 state = 0;
    juce::String refusal; // by the file, of the last chunk
};

} // namespace Monolith
