#include "export/container/MonolithWriter.h"

#include "export/container/Scrambling.h"
#include "model/IDs.h"
#include "model/instrument/SampleParameters.h"
#include "services/FileUtil.h"
#include "services/PictureFiles.h"
#include "services/SoundFiles.h"

namespace Monolith
{
namespace
{
    /** The scrambled part of a chunk while it is written. It can seek: encoders finish their headers last, and so does a chunk. */
    class OpenChunk
    {
    public:
        OpenChunk (juce::OutputStream& container, juce::uint32 firstState)
            : file (container), start (file.getPosition()), state (firstState), scrambled (&file, state, false)
        {
        }

        bool write (const void* data, size_t size)
        {
            wasRefused = wasRefused || ! scrambled.write (data, size);
            length = juce::jmax (length, getPosition());
            return ! wasRefused;
        }

        bool setPosition (juce::int64 position)
        {
            scrambled.scrambler.init (state);
            scrambled.scrambler.skip ((juce::uint64) position);
            wasRefused = wasRefused || ! file.setPosition (start + position);
            return ! wasRefused;
        }

        bool writeHeader (ChunkID kind, juce::int64 id)
        {
            juce::MemoryOutputStream header;
            header.writeInt ((int) kind);
            header.writeInt64 (length - payloadStart + idSize);
            header.writeInt64 (id);
            return setPosition (0) && write (header.getData(), header.getDataSize()) && setPosition (length);
        }

        juce::int64 getPosition() const    { return file.getPosition() - start; }
        juce::uint32 getState() const      { return scrambled.scrambler.state; }

        static constexpr juce::int64 payloadStart = headerSize - 4;
        bool wasRefused = false;

    private:
        juce::OutputStream& file;
        const juce::int64 start;
        const juce::uint32 state;
        Crypto::OutputStream scrambled;
        juce::int64 length = payloadStart;
    };

    /** For an encoder, which deletes its stream and keeps quiet about failed writes. */
    struct PayloadStream final : juce::OutputStream
    {
        explicit PayloadStream (OpenChunk& openChunk) : chunk (openChunk) {}

        bool write (const void* data, size_t size) override    { return chunk.write (data, size); }
        bool setPosition (juce::int64 place) override          { return chunk.setPosition (OpenChunk::payloadStart + place); }
        juce::int64 getPosition() override                     { return chunk.getPosition() - OpenChunk::payloadStart; }
        void flush() override {}

        OpenChunk& chunk;
    };

    bool encode (const juce::File& source, std::unique_ptr<juce::OutputStream> target, juce::AudioFormat& format,
                 int bitsPerSample, const std::function<bool()>& shouldStop)
    {
        constexpr juce::int64 framesAtOnce = 65536;
        const auto reader = openSound (source);

        if (reader == nullptr)
            return false;

        const std::unique_ptr<juce::AudioFormatWriter> writer (
            format.createWriterFor (target.get(), reader->sampleRate, reader->numChannels, bitsPerSample,
                                    reader->metadataValues, 0));

        if (writer == nullptr)
            return false;

        target.release(); // the writer deletes it

        for (juce::int64 done = 0; done < reader->lengthInSamples; done += framesAtOnce)
            if ((shouldStop != nullptr && shouldStop())
                 || ! writer->writeFromAudioReader (*reader, done, juce::jmin (framesAtOnce, reader->lengthInSamples - done)))
                return false;

        return true;
    }

    std::unique_ptr<juce::AudioFormat> createFormat (int format)
    {
        if (format == ExportSettings::flac)         return std::make_unique<juce::FlacAudioFormat>();
        if (format == ExportSettings::oggVorbis)    return std::make_unique<juce::OggVorbisAudioFormat>();

        return std::make_unique<juce::WavAudioFormat>();
    }

    void collectSamples (const juce::ValueTree& node, std::vector<juce::ValueTree>& samples)
    {
        if (node.hasType (IDs::SAMPLE))
            samples.push_back (node);

        for (const auto& child : node)
            collectSamples (child, samples);
    }
}

void Writer::open (const juce::File& container, juce::uint32 key, bool keepExisting)
{
    file = container;
    state = key;

    if (juce::FileOutputStream stream (file); stream.openedOk() && ! keepExisting && stream.setPosition (0))
        stream.truncate();
}

bool Writer::addChunk (ChunkID kind, juce::int64 id, const WritePayload& writePayload)
{
    juce::FileOutputStream stream (file, 16384);
    const auto start = stream.getPosition();
    refusal = stream.getStatus().getErrorMessage();

    if (! stream.openedOk() || ! stream.writeInt ((int) state))
        return false;

    OpenChunk chunk (stream, state);

    const auto isEncoded = chunk.writeHeader (kind, id)
                        && writePayload (std::make_unique<PayloadStream> (chunk))
                        && chunk.writeHeader (kind, id);

    // a disk that gets full in the middle of a write shows only in the file's length
    if (stream.getStatus().failed())
        refusal = stream.getStatus().getErrorMessage();
    else if (chunk.wasRefused || (isEncoded && file.getSize() != stream.getPosition()))
        refusal = "No space left on the disk";

    if (isEncoded && refusal.isEmpty())
    {
        state = chunk.getState();
        return true;
    }

    if (stream.setPosition (start))
        stream.truncate();

    return false;
}

bool Writer::addChunk (ChunkID kind, juce::int64 id, const void* data, size_t size)
{
    return addChunk (kind, id, [&] (auto payload) { return payload->write (data, size); });
}

bool Writer::addInstrument (const juce::ValueTree& project)
{
    return addChunk (ChunkID::Instrument, 0, [&] (auto payload)
    {
        project.writeToStream (*payload);
        return true;
    });
}

bool Writer::addImage (juce::int64 id, const juce::Image& image)
{
    return image.isValid()
        && addChunk (ChunkID::Image, id,
                     [&] (auto payload) { return juce::PNGImageFormat().writeImageToStream (image, *payload); });
}

bool Writer::addImage (const juce::String& path)
{
    return addImage (hashPath (path), loadPicture (FileUtil::getFile (path)));
}

bool Writer::addSample (const juce::String& path, juce::AudioFormat& format, int bitsPerSample)
{
    return addSound (hashPath (path), FileUtil::getFile (path), format, bitsPerSample);
}

bool Writer::addSound (juce::int64 id, const juce::File& source, juce::AudioFormat& format, int bitsPerSample)
{
    return addChunk (ChunkID::Sample, id, [&] (auto payload)
    {
        return encode (source, std::move (payload), format, bitsPerSample, shouldStop);
    });
}

bool Writer::addInstrumentSamples (const juce::ValueTree& project, juce::String& errorText,
                                   const ExportSettings& settings, const juce::ValueTree& storedCopy)
{
    const auto format = createFormat (settings.format);
    std::vector<juce::ValueTree> nodes, storedNodes;
    collectSamples (project.getChildWithName (IDs::INSTRUMENT), nodes);
    collectSamples (storedCopy.getChildWithName (IDs::INSTRUMENT), storedNodes);
    std::set<juce::int64> added;

    for (size_t i = 0; i < nodes.size(); ++i)
    {
        if (showProgress != nullptr)
            showProgress ((double) i / (double) nodes.size());

        const SampleParameters sample (nodes[i]);
        const auto source = sample.getSampleAudioFile();
        const auto path = source.getFullPathName();
        const auto id = hashPath (i < storedNodes.size() ? storedNodes[i][IDs::sampleFilePath].toString() : path);
        const auto isMissing = ! source.existsAsFile() || (settings.skipsMissingSamples && openSound (source) == nullptr);

        if ((isMissing && settings.skipsMissingSamples) || ! added.insert (id).second)
            continue;

        if (! isMissing && addSound (id, source, *format, settings.bitsPerSample))
            continue;

        if (! isMissing && refusal.isNotEmpty())
            errorText << getReason();
        else
            errorText = (isMissing ? "ERROR: MISSING SAMPLE: " : "ERROR: MISSING/CORRUPT SAMPLE: ")
                      + sample.getSampleName()
                      + "\n(Path: " + path + ")";

        return false;
    }

    return true;
}

bool Writer::convertAudio (const juce::File& source, juce::MemoryBlock& result, juce::AudioFormat& format)
{
    return encode (source, std::make_unique<juce::MemoryOutputStream> (result, false), format, 24, {});
}

} // namespace Monolith
