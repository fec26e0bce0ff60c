#pragma once

#include <map>

/** Decrypted copies of encrypted samples in the temporary folder: one for each file and key, deleted when the program
    ends. Any thread. */
class DecryptedSamples
{
public:
    ~DecryptedSamples();

    static DecryptedSamples& get();

    /** The copy doesn't exist when the encrypted file can't be read. */
    juce::File find (const juce::File& encrypted, const juce::String& key, const juce::String& extension);

private:
    struct Copy
    {
        juce::Time sourceTime;
        juce::int64 sourceSize = -1;
        juce::File file;
    };

    DecryptedSamples() = default;

    juce::CriticalSection lock;
    std::map<std::pair<juce::String, juce::String>, Copy> copies; // by path and key
};
