#pragma once

class SampleParameters;

/** Where a sample's edited sound goes: into the file that it was read from when that is a WAV file, else into a new one. */
juce::File chooseWriteBackFile (const SampleParameters&, const juce::File& source);

/** Writes the sound as a 24-bit WAV file and lets the sample play all of that, within the undo step that is open.
    When false comes back, file and sample are as they were. */
bool saveModifiedSample (SampleParameters&, const juce::File& target, const juce::AudioBuffer<float>&, double sampleRate);
