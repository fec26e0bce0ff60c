#include "engine/sampler/SampleFile.h"

#include "model/instrument/SampleEncryption.h"
#include "model/instrument/SampleParameters.h"
#include "services/FileReading.h"
#include "services/SoundFiles.h"

namespace
{
    constexpr int longestBufferedSilence = 4'000'000; // frames that a decoder may still hold when it has read everything

    std::unique_ptr<juce::InputStream> openDecrypted (const SampleFile& source)
    {
        auto bytes = loadFile (source.file);

        if (bytes.isEmpty())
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

    SampleData::Ptr copyBeginning (const SampleData& data, int numFrames)
    {
        if (numFrames == 0)
            return {};

        const SampleData::Ptr beginning (new SampleData (data.numChannels, numFrames, data.sampleRate));
        std::copy (data.getFrame (0), data.getFrame (numFrames), beginning->getFrame (0));
        return beginning;
    }

    SampleData::Ptr readAll (juce::AudioFormatReader& reader, const std::atomic<bool>& cancelled, const SampleFile::HasRoom& hasRoom)
    {
        const auto numChannels = juce::jmin (2, (int) reader.numChannels);

        if (reader.lengthInSamples > std::numeric_limits<int>::max() - 2 * SampleData::margin
             || ! hasRoom (reader.lengthInSamples * numChannels * (juce::int64) sizeof (float)))
            return {};

        const auto numFrames = (int) reader.lengthInSamples;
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

            // A damaged length can promise hours, of silence behind the last byte
            const auto isSilent = std::all_of (left, left + length, isZero)
                                  && (numChannels == 1 || std::all_of (right, right + length, isZero));
            silentFrames = isSilent ? silentFrames + length : 0;

            if (isSilent && silentFrames > longestBufferedSilence && reader.input->isExhausted())
                return copyBeginning (*data, start + length - silentFrames);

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

    version = FileVersion (file);
}

bool SampleFile::isHalfOfMemoryEnough (juce::int64 numBytes)
{
    return numBytes <= (juce::int64) juce::SystemStats::getMemorySizeInMegabytes() * 1024 * 1024 / 2;
}

SampleData::Ptr SampleFile::read (const std::atomic<bool>& cancelled, const HasRoom& hasRoom) const
{
    try
    {
        auto stream = encryptionKey.isEmpty() ? openFile (file) : openDecrypted (*this);

        if (stream == nullptr)
            return {};

        const auto reader = openSound (std::make_unique<juce::BufferedInputStream> (stream.release(), 1 << 16, true));

        if (reader == nullptr)
            return {};

        const auto data = readAll (*reader, cancelled, hasRoom);

        if (data != nullptr && reversed)
            reverse (*data);

        return data;
    }
    catch (const std::bad_alloc&)
    {
        return {};
    }
}
