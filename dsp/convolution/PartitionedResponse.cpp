#include "dsp/convolution/PartitionedResponse.h"

#include <juce_audio_formats/juce_audio_formats.h>

#include <numeric>

namespace juce::dsp
{

PartitionedResponse::PartitionedResponse (const AudioBuffer<float>& response)
    : length (response.getNumSamples())
{
    const auto getChannel = [&] (int channel) { return response.getReadPointer (jmin (channel, response.getNumChannels() - 1)); };

    for (int channel = 0; channel < 2; ++channel)
        std::copy_n (getChannel (channel), jmin (length, directLength), reversedStart[(size_t) channel].rbegin());

    for (size_t i = 0; i < levels.size(); ++i)
    {
        const auto [size, lead] = convolutionLevels[i];
        const auto start = size * lead;
        const auto end = i + 1 < levels.size() ? jmin (length, convolutionLevels[i + 1].getStart()) : length;

        auto& level = levels[i];
        level.numPartitions = jmax (0, (end - start + size - 1) / size);
        level.spectra.resize ((size_t) (level.numPartitions * 4 * size));

        StereoTransform transform (size);

        for (int partition = 0; partition < level.numPartitions; ++partition)
        {
            const auto first = start + partition * size;
            auto& sound = transform.getSound();
            std::fill (sound.begin(), sound.end(), 0.0f);

            for (int sample = 0; sample < jmin (size, length - first); ++sample)
                sound[(size_t) sample] = { getChannel (0)[first + sample], getChannel (1)[first + sample] };

            transform.forward (getPartition ((int) i, 0, partition), getPartition ((int) i, 1, partition));
        }
    }
}

SplitSpectrum PartitionedResponse::getPartition (int level, int channel, int partition) const noexcept
{
    const auto size = convolutionLevels[(size_t) level].blockSize;
    auto* const start = levels[(size_t) level].spectra.data() + (partition * 2 + channel) * 2 * size;
    return { start, start + size };
}

//==============================================================================
/** Without the parts at both ends that are quieter than -80 dB. */
static AudioBuffer<float> trimSilence (const AudioBuffer<float>& response)
{
    int start = response.getNumSamples(), end = 0;

    for (int channel = 0; channel < response.getNumChannels(); ++channel)
    {
        const auto* samples = response.getReadPointer (channel);

        for (int i = 0; i < response.getNumSamples(); ++i)
        {
            if (std::abs (samples[i]) >= 1.0e-4f)
            {
                start = jmin (start, i);
                end = jmax (end, i + 1);
            }
        }
    }

    AudioBuffer<float> result (response.getNumChannels(), jmax (1, end - start));
    result.clear();

    for (int channel = 0; channel < response.getNumChannels(); ++channel)
        result.copyFrom (channel, 0, response, channel, start, jmax (0, end - start));

    return result;
}

/** Gives every response the same energy, whatever its length. */
static void normalise (AudioBuffer<float>& response)
{
    auto energy = 0.0;

    for (int channel = 0; channel < response.getNumChannels(); ++channel)
    {
        const auto* samples = response.getReadPointer (channel);
        energy = jmax (energy, std::inner_product (samples, samples + response.getNumSamples(), samples, 0.0));
    }

    if (energy > 1.0e-8)
        response.applyGain ((float) (0.125 / std::sqrt (energy)));
}

/** Same loudness at the new rate. */
static AudioBuffer<float> resample (const AudioBuffer<float>& response, int rate, int newRate)
{
    if (rate == newRate)
        return response;

    // The output falls on `phases` different places between two input samples, each with a windowed sinc of its own.
    constexpr int halfLength = 24;
    const auto common = std::gcd (rate, newRate);
    const auto phases = newRate / common, advance = rate / common;
    const auto bandwidth = 0.97 * jmin (1.0, (double) newRate / rate);
    std::vector<float> kernels ((size_t) (phases * 2 * halfLength));

    for (int phase = 0; phase < phases; ++phase)
    {
        for (int i = 0; i < 2 * halfLength; ++i)
        {
            const auto x = i - halfLength + 1 - (double) phase / phases;
            const auto angle = MathConstants<double>::pi * x * bandwidth;
            const auto sinc = std::abs (x) < 1.0e-9 ? 1.0 : std::sin (angle) / angle;
            const auto window = std::cos (0.5 * MathConstants<double>::pi * x / halfLength);
            kernels[(size_t) (phase * 2 * halfLength + i)] = (float) (sinc * window * window * bandwidth * rate / newRate);
        }
    }

    const auto length = response.getNumSamples();
    const auto newLength = (int) ((int64) length * newRate / rate) + 1;
    AudioBuffer<float> result (response.getNumChannels(), newLength);
    std::vector<float> padded ((size_t) (length + 2 * halfLength + 1));

    for (int channel = 0; channel < response.getNumChannels(); ++channel)
    {
        std::copy_n (response.getReadPointer (channel), length, padded.begin() + halfLength - 1);
        auto* output = result.getWritePointer (channel);

        for (int i = 0; i < newLength; ++i)
        {
            const auto place = (int64) i * advance;
            const auto* kernel = kernels.data() + (place % phases) * 2 * halfLength;
            const auto* input = padded.data() + place / phases;
            output[i] = std::inner_product (input, input + 2 * halfLength, kernel, 0.0f);
        }
    }

    return result;
}

PartitionedResponse::Ptr loadResponse (const void* fileData, size_t fileSize, double sampleRate)
{
    AudioFormatManager formats;
    formats.registerBasicFormats();
    const std::unique_ptr<AudioFormatReader> reader (
        formats.createReaderFor (std::make_unique<MemoryInputStream> (fileData, fileSize, false)));

    if (reader == nullptr || reader->lengthInSamples < 1)
        return nullptr;

    AudioBuffer<float> response ((int) reader->numChannels, (int) reader->lengthInSamples);
    reader->read (&response, 0, response.getNumSamples(), 0, true, true);

    response = trimSilence (response);
    normalise (response);
    return new PartitionedResponse (resample (response, roundToInt (reader->sampleRate), roundToInt (sampleRate)));
}

} // namespace juce::dsp
