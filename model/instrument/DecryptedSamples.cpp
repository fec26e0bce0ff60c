#include "model/instrument/DecryptedSamples.h"

#include "model/instrument/SampleEncryption.h"

DecryptedSamples& DecryptedSamples::get()
{
    static DecryptedSamples samples;
    return samples;
}

DecryptedSamples::~DecryptedSamples()
{
    for (const auto& copy : copies)
        copy.second.file.deleteFile();
}

juce::File DecryptedSamples::find (const juce::File& encrypted, const juce::String& key, const juce::String& extension)
{
    const juce::ScopedLock scopedLock (lock);
    auto& copy = copies[{ encrypted.getFullPathName(), key }];
    const auto time = encrypted.getLastModificationTime();
    const auto size = encrypted.getSize();

    if (copy.sourceTime != time || copy.sourceSize != size || ! copy.file.existsAsFile())
    {
        copy.file.deleteFile();
        copy = { time, size, SampleEncryption::getTempAudioFile (encrypted, key, extension) };
    }

    return copy.file;
}
