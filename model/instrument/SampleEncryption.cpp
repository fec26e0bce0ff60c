#include "model/instrument/SampleEncryption.h"

#include "services/FileReading.h"
#include "services/FileReplacement.h"

#include <juce_cryptography/juce_cryptography.h>

static juce::BlowFish makeCipher (const juce::String& key)
{
    return { key.toRawUTF8(), (int) key.getNumBytesAsUTF8() };
}

static bool write (const juce::File& file, const juce::MemoryBlock& data)
{
    return replaceFile (file, [&data] (auto& stream) { return stream.write (data.getData(), data.getSize()); });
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

    if (auto data = loadFile (encrypted); ! data.isEmpty())
    {
        decryptBlock (data, key);
        write (copy, data);
    }

    return copy;
}

bool SampleEncryption::copyEncryptedSample (const juce::File& source, const juce::File& folder, const juce::String& key)
{
    auto data = loadFile (source);

    if (key.isEmpty() || data.isEmpty())
        return false;

    encryptBlock (data, key);
    return write (folder.getChildFile (source.getFileNameWithoutExtension() + "_enc.renc"), data);
}
