#include "engine/sampler/SampleFile.h"

#include "model/SampleEncryption.h"
#include "model/SampleParameters.h"

namespace
{
    constexpr int maxFileChannels = 64;
    constexpr int longestBufferedSilence = 4'000'000; // frames that a decoder may still hold when it has read everything

    bool isUncompressed (const juce::AudioFormatReader& reader)
    {
        return reader.getFormatName().startsWith ("WAV") || reader.getFormatName().startsWith ("AIFF");
    }

    /** What the file says of its length, unless it is too short for that. */
    juce::int64 getNumFrames (const juce::AudioFormatReader& reader)
    {
        if (! isUncompressed (reader))
            return reader.lengthInSamples;

        return juce::jmin (reader.lengthInSamples, reader.input->getTotalLength() * 8 / ((juce::int64) reader.bitsPerSample * reader.numChannels));
    }

    /** The framework's readers trust what a file says of itself; these would hang or read rubbish. */
    bool isPlausible (const juce::AudioFormatReader& reader)
    {
        if (reader.numChannels < 1 || reader.numChannels > maxFileChannels || reader.lengthInSamples < 1
             || ! (reader.sampleRate >= 100.0 && reader.sampleRate <= 1.0e7))
            return false;

        return ! isUncompressed (reader) || (reader.bitsPerSample % 8 == 0 && reader.bitsPerSample >= 8 && reader.bitsPerSample <= 32);
    }

    /** The framework's MP3 reader finds something to play in any file, so it gets only those that begin like one. */
    bool beginsLikeMP3 (juce::InputStream& stream)
    {
        unsigned char first[3] {};
        stream.read (first, 3);
        stream.setPosition (0);
        return std::memcmp (first, "ID3", 3) == 0 || (first[0] == 0xff && (first[1] & 0xe0) == 0xe0);
    }

    std::unique_ptr<juce::AudioFormatReader> createReader (std::unique_ptr<juce::InputStream> stream)
    {
        const auto mayBeMP3 = beginsLikeMP3 (*stream);
        juce::AudioFormatManager formats;
        formats.registerBasicFormats();

        for (auto* format : formats)
        {
            if (format->getFormatName().startsWith ("MP3") && ! mayBeMP3)
                continue;

            if (std::unique_ptr<juce::AudioFormatReader> reader (format->createReaderFor (stream.get(), false)); reader != nullptr)
            {
                stream.release(); // the reader deletes it from now on
                return reader;
            }

            stream->setPosition (0);
        }

        return {};
    }

    std::unique_ptr<juce::InputStream> openDecrypted (const SampleFile& source)
    {
        juce::MemoryBlock bytes;

        if (! source.file.loadFileAsData (bytes))
            return {};

        SampleEncryption::decryptBlock (bytes, source.encryptionKey);
        return std::make_unique<juce::MemoryInputStream> (std::move (bytes));
    }

    /** Files of floats can hold anything; one wild value would silence the effects for good. */
    float toTameFloat (int bits) noexcept
    {
        const auto value = juce::readUnaligned<float> (&bits);
        return std::abs (value) < 100.0f ? value : 0.0f;
    }

    template <typename ToFloat>
    void convert (const int* source, float* target, int stride, int numFrames, ToFloat&& toFloat) noexcept
    {
        for (int i = 0; i < numFrames; ++i)
            target[i * stride] = toFloat (source[i]);
    }

    bool isZero (int value) noexcept    { return value == 0; }

    SampleData::Ptr readAll (juce::AudioFormatReader& reader, const std::atomic<bool>& cancelled)
    {
        const auto maxBytes = (juce::int64) juce::SystemStats::getMemorySizeInMegabytes() * 1024 * 1024 / 2;
        const auto numChannels = juce::jmin (2, (int) reader.numChannels);

        if (getNumFrames (reader) > juce::jmin ((juce::int64) std::numeric_limits<int>::max() - 2 * SampleData::margin,
                                                 maxBytes / (juce::int64) sizeof (float) / numChannels))
            return {};

        const auto numFrames = (int) getNumFrames (reader);
        const SampleData::Ptr data (new SampleData (numChannels, numFrames, reader.sampleRate));

        constexpr int piece = 2048; // stays in the processor's cache until it is interleaved
        int left[piece], right[piece];
        int* const channels[] { left, right };
        int silentFrames = 0;

        for (int start = 0; start < numFrames; start += piece)
        {
            const auto length = juce::jmin (piece, numFrames - start);

            if (cancelled || ! reader.read (channels, numChannels, start, length, false))
                return {};

            // A damaged length can promise hours: silence behind the last byte stays as it is, in memory that was never touched
            const auto isSilent = std::all_of (left, left + length, isZero) && (numChannels == 1 || std::all_of (right, right + length, isZero));
            silentFrames = isSilent ? silentFrames + length : 0;

            if (isSilent && silentFrames > longestBufferedSilence && reader.input->isExhausted())
                break;

            for (int channel = 0; channel < numChannels; ++channel)
            {
                if (reader.usesFloatingPointData)
                    convert (channels[channel], data->getFrame (start) + channel, numChannels, length, toTameFloat);
                else
                    convert (channels[channel], data->getFrame (start) + channel, numChannels, length,
                             [] (int value) { return (float) value * (1.0f / 2147483648.0f); });
            }
        }

        return data;
    }

    void reverse (SampleData& data)
    {
        for (int first = 0, last = data.numFrames - 1; first < last; ++first, --last)
            std::swap_ranges (data.getFrame (first), data.getFrame (first + 1), data.getFrame (last));
    }
}

SampleFile::SampleFile (const SampleParameters& sample) : reversed (sample.getValues().reversed)
{
    if (sample.isEncrypted() && sample.getEncryptedFile().existsAsFile())
    {
        file = sample.getEncryptedFile();
        encryptionKey = sample.getEncryptionKey();
    }
    else
    {
        file = sample.getSampleAudioFile();
    }

    size = file.getSize();
    modified = file.getLastModificationTime();
}

SampleData::Ptr SampleFile::read (const std::atomic<bool>& cancelled) const
{
    try
    {
        auto stream = encryptionKey.isEmpty() ? std::unique_ptr<juce::InputStream> (file.createInputStream()) : openDecrypted (*this);

        if (stream == nullptr)
            return {};

        const auto reader = createReader (std::make_unique<juce::BufferedInputStream> (stream.release(), 1 << 16, true));

        if (reader == nullptr || ! isPlausible (*reader))
            return {};

        const auto data = readAll (*reader, cancelled);

        if (data != nullptr && reversed)
            reverse (*data);

        return data;
    }
    catch (const std::bad_alloc&)
    {
        return {};
    }
}
