#pragma once

#include "engine/sampler/SampleData.h"
#include "services/FileVersion.h"

class SampleParameters;

/** Where the sound of a sample comes from. */
struct SampleFile
{
    SampleFile() = default;

    /** Message thread. Finds the file; it may not exist. */
    explicit SampleFile (const SampleParameters&);

    /** Asked for the size in memory before a sound is decoded. */
    using HasRoom = std::function<bool (juce::int64 numBytes)>;

    /** Any thread. Null when there is no sound to be had: no such file, nothing that can be read as audio, too large. */
    SampleData::Ptr read (const std::atomic<bool>& cancelled, const HasRoom& hasRoom = isHalfOfMemoryEnough) const;

    bool operator== (const SampleFile&) const = default;

    bool hasContent() const noexcept    { return version.getSize() > 1; }

    /** Two with the same name differ only when the file was written again in between. */
    juce::String getName() const        { return file.getFullPathName() + (reversed ? "\nreversed\n" : "\n") + encryptionKey; }

    static bool isHalfOfMemoryEnough (juce::int64 numBytes);

    juce::File file;
    juce::String encryptionKey;     // empty for a plain file
    bool reversed = false;
    FileVersion version;
};
