#pragma once

#include "model/IDs.h"
#include "tests/support/ScopedHome.h"

/** Stereo, 24 bits, and other noise in every file. */
inline juce::File writeNoise (const ScopedHome& home, const juce::String& path, int numFrames)
{
    const auto file = home.createFile (path);
    file.deleteFile();

    juce::Random random (path.hashCode());
    juce::AudioBuffer<float> noise (2, numFrames);

    for (int channel = 0; channel < 2; ++channel)
        for (int i = 0; i < numFrames; ++i)
            noise.setSample (channel, i, 2.0f * random.nextFloat() - 1.0f);

    juce::rawToUniquePtr (juce::WavAudioFormat().createWriterFor (file.createOutputStream().release(), 44100.0, 2, 24, {},
                                                                  0))
        ->writeFromAudioSampleBuffer (noise, 0, numFrames);
    return file;
}

/** "Echo" by "Acme", with the code "ABCD" and one layer of these samples. */
inline juce::ValueTree createSampledProject (const std::vector<juce::File>& samples = {})
{
    juce::ValueTree layer (IDs::LAYER);

    for (const auto& file : samples)
        layer.appendChild ({ IDs::SAMPLE, { { IDs::sampleName, file.getFileNameWithoutExtension() },
                                            { IDs::sampleFilePath, file.getFullPathName() } } }, nullptr);

    const juce::ValueTree instrument { IDs::INSTRUMENT, { { IDs::instrumentName, "Echo" }, { IDs::companyName, "Acme" },
                                                          { IDs::uniqueCode, "ABCD" } },
                                       { { IDs::PRESET, {}, { layer } } } };
    return { IDs::VANTREL_STATE, {}, { juce::ValueTree (IDs::GUI), instrument } };
}
