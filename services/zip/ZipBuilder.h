#pragma once

namespace vantrel
{

/** Writes zip archives whose entries keep their Unix modes, and whose symbolic links stay links. One thread at a time. */
class ZipBuilder
{
public:
    /** The bytes that an archive holds, and each of its entries. */
    static constexpr juce::int64 largestSize = 0xfffffffe; // one more announces the format's 64-bit extension

    /** External attributes of a file with mode 0644. */
    static constexpr juce::uint32 regularFile = 0644u << 16;

    /** Level 0 stores, 1 to 9 deflate. An empty path means the file's name, attributes 0 mean regularFile. */
    void addFile (const juce::File&, int compressionLevel, const juce::String& storedPath = {},
                  juce::uint32 attributes = 0);

    /** The stream is read once, when the archive is written. With attributes 0 some tools unpack a file that nobody may read. */
    void addEntry (std::unique_ptr<juce::InputStream>, int compressionLevel, const juce::String& storedPath, juce::Time,
                   juce::uint32 attributes = regularFile);

    /** Writes the archive from the target's position on; only a target that can't seek makes it hold an entry in memory.
        False, with part of an archive in the target,
        when a source can't be read, the target refuses, shouldStop says so, or
        the format's limits of 65,535 entries and 4 GiB are passed. replaceFile gives it a file that is whole or untouched. */
    bool writeToStream (juce::OutputStream& target, double* progress = nullptr,
                        const std::function<bool()>& shouldStop = {});

private:
    struct Item
    {
        bool write (juce::OutputStream&, const std::function<bool()>& shouldStop);
        bool writeLocalHeader (juce::OutputStream&) const;
        bool writeData (juce::OutputStream&, const std::function<bool()>& shouldStop);
        void writeSharedFields (juce::MemoryOutputStream&) const;
        void writeDirectoryEntry (juce::MemoryOutputStream&) const;
        bool isDeflated() const    { return compressionLevel > 0 && ! isLink; }

        juce::File file;
        std::unique_ptr<juce::InputStream> stream;
        juce::String storedPath;
        juce::Time time;
        int compressionLevel;
        juce::uint32 attributes;
        bool isLink;

        juce::int64 compressedSize = 0, uncompressedSize = 0, headerOffset = 0;
        juce::uint32 checksum = 0;
    };

    std::vector<Item> items;
};

/** Adds the entries whose names begin with sourcePrefix, under targetPrefix instead. The source must stay open until the
    builder has written. */
void moveZipTree (juce::ZipFile& source, ZipBuilder&, const juce::String& sourcePrefix, const juce::String& targetPrefix,
                  bool replaceEveryOccurrence);

} // namespace vantrel
