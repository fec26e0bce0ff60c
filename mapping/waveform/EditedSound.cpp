#include "mapping/waveform/EditedSound.h"

#include "services/SoundFiles.h"

void EditedSound::open (const juce::File& newFile)
{
    file = newFile;
    reader = file.existsAsFile() ? openSound (file) : nullptr;

    if (reader != nullptr && reader->lengthInSamples > std::numeric_limits<int>::max())
        reader.reset();

    numFrames = reader != nullptr ? (int) reader->lengthInSamples : 0;
    sampleRate = reader != nullptr ? reader->sampleRate : sampleRate;
}

AudioEdits::Sound EditedSound::read()
{
    if (file.existsAsFile())
        open (file); // another program may have saved it meanwhile

    const auto source = std::move (reader); // not all formats can go back to their start

    if (source == nullptr)
        return {};

    auto sound = AudioEdits::allocate ((int) source->numChannels, numFrames);

    if (! source->read (sound.getArrayOfWritePointers(), sound.getNumChannels(), 0, numFrames))
        return {};

    if (source->usesFloatingPointData)
        for (int channel = 0; channel < sound.getNumChannels(); ++channel)
            std::replace_if (sound.getWritePointer (channel), sound.getWritePointer (channel) + numFrames,
                             [] (float value) { return ! std::isfinite (value); }, 0.0f);

    return sound;
}
