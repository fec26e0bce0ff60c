#pragma once

class SampleParameters;

/** A new file for a sample's edited sound, beside the one that it was read from where that lasts. The old one stays:
    undo, other samples and saved projects need it. */
juce::File chooseWriteBackFile (const SampleParameters&, const juce::File& source);

/** Writes the sound as a WAV file, of 24 bits unless it is too loud for that, and lets the sample play all of it,
    within the undo step that is open. The file is marked as an edited form of the original with this fingerprint. When false
    comes back, file and sample are as they were. */
bool saveModifiedSample (SampleParameters&, const juce::File& target, const juce::AudioBuffer<float>&, double sampleRate,
                         const juce::String& original);
