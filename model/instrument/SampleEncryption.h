#pragma once

#include <juce_core/juce_core.h>

/** Encrypts the samples of exported plug-ins. Any thread. */
struct SampleEncryption
{
    static juce::String getRandomKey();

    static void encryptBlock (juce::MemoryBlock&, const juce::String& key); // grows to whole 8 bytes
    static void decryptBlock (juce::MemoryBlock&, const juce::String& key);

    /** A new decrypted copy in the temporary folder at every call; the caller deletes it.
        It doesn't exist when the source can't be read; a wrong key gives noise. */
    static juce::File getTempAudioFile (const juce::File& encrypted, const juce::String& key, const juce::String& extension);

    /** Writes "kick_enc.renc" into the folder for a "kick.wav". */
    static bool copyEncryptedSample (const juce::File& source, const juce::File& folder, const juce::String& key);
};
