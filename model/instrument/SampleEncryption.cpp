#include "model/instrument/SampleEncryption.h"

#include <juce_cryptography/juce_cryptography.h>

static juce::BlowFish makeCipher (const juce::String& key)
{
    return { key.toRawUTF8(), (int) key.getNumBytesAsUTF8() };
}

juce::String SampleEncryption::getRandomKey()
{
    juce::Random random;
    random.setSeedRandomly();
    juce::String key;

    for (int i = 0; i < 16; ++i)
        key << juce::String::charToString ((juce::juce_wchar) ('A' + random.nextInt (26)));

    return key;
}

void SampleEncryption::encryptBlock (juce::MemoryBlock& block, const juce::String& key)
{
    makeCipher (key).encrypt (block);
}

void SampleEncryption::decryptBlock (juce::MemoryBlock& block, const juce::String& key)
{
    if (key.isEmpty())
        return;

    // Not the cipher's own function for memory blocks: it asserts on a wrong key.
    if (const auto size = makeCipher (key).decrypt (block.getData(), block.getSize()); size >= 0)
        block.setSize ((size_t) size);
}

juce::File SampleEncryption::getTempAudioFile (const juce::File& encrypted, const juce::String& key, const juce::String& extension)
{
    const auto copy = juce::File::createTempFile (encrypted.getFileNameWithoutExtension() + extension);
    juce::MemoryBlock data;

    if (encrypted.loadFileAsData (data))
        decryptBlock (data, key);

    copy.replaceWithData (data.getData(), data.getSize());
    return copy;
}

bool SampleEncryption::copyEncryptedSample (const juce::File& source, const juce::File& folder, const juce::String& key)
{
    juce::MemoryBlock data;

    if (key.isEmpty() || ! source.loadFileAsData (data))
        return false;

    encryptBlock (data, key);
    return folder.getChildFile (source.getFileNameWithoutExtension() + "_enc.renc").replaceWithData (data.getData(), data.getSize());
}
