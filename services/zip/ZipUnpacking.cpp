#include "services/zip/ZipUnpacking.h"

#include "services/FileReading.h"
#include "services/FileUtil.h"
#include "services/TextDecoding.h"
#include "services/zip/Checksum.h"

// The framework's reader won't do: it checks neither sizes nor checksums, drops what it can't read of the directory
// without a word, and takes broken UTF-8 into its strings.

namespace
{
    struct Entry
    {
        juce::MemoryBlock storedName;
        juce::File target;
        juce::int64 headerStart, packedSize, size;
        juce::uint32 checksum;
        bool isPacked, isFolder;
    };

    /** The fixed part of one of the format's records. */
    struct Record
    {
        Record (juce::InputStream& stream, juce::uint32 signature, size_t size)
        {
            isValid = stream.readIntoMemoryBlock (bytes, (ssize_t) size) == size && readInt (0) == signature;
        }

        juce::uint16 readShort (int offset) const    { return juce::ByteOrder::littleEndianShort (bytes.begin() + offset); }
        juce::uint32 readInt (int offset) const      { return juce::ByteOrder::littleEndianInt (bytes.begin() + offset); }

        juce::MemoryBlock bytes;
        bool isValid = false;
    };

    /** The empty File for a path that leads anywhere else. */
    juce::File findTarget (const juce::String& path, juce::File folder)
    {
        constexpr int deepest = 64;
        const auto parts = juce::StringArray::fromTokens (path, "/\\", {});

        if (parts[0].isEmpty() || parts[0].startsWithChar ('~') || parts[0].endsWithChar (':')
             || parts.contains ("..") || parts.size() > deepest)
            return {};

        for (const auto& part : parts)
            if (part.isNotEmpty() && part != ".")
                folder = folder.getChildFile (FileUtil::safePathPart (part));

        return folder;
    }

    std::optional<Entry> readEntry (juce::InputStream& stream, const juce::File& folder)
    {
        constexpr int stored = 0, deflated = 8, encrypted = 1, symbolicLink = 0xa;
        const Record record (stream, 0x02014b50, 46);

        if (! record.isValid || (record.readShort (8) & encrypted) != 0 || record.readInt (38) >> 28 == symbolicLink)
            return {};

        juce::MemoryBlock name;
        stream.readIntoMemoryBlock (name, record.readShort (28));
        stream.setPosition (stream.getPosition() + record.readShort (30) + record.readShort (32));

        const auto path = decodeText (name.getData(), name.getSize());
        const auto target = findTarget (path, folder);
        const auto method = record.readShort (10);

        if (target == juce::File() || (method != stored && method != deflated))
            return {};

        return Entry { name, target, record.readInt (42), record.readInt (20), record.readInt (24), record.readInt (16),
                       method == deflated, path.endsWithChar ('/') || path.endsWithChar ('\\') };
    }

    /** The last record of the archive; a comment may follow it. Negative when there is none. */
    juce::int64 findEndRecord (juce::InputStream& stream)
    {
        constexpr int recordSize = 22, longestComment = 0xffff;
        const auto start = juce::jmax ((juce::int64) 0, stream.getTotalLength() - recordSize - longestComment);

        juce::MemoryBlock tail;
        stream.setPosition (start);
        stream.readIntoMemoryBlock (tail);

        for (auto place = (int) tail.getSize() - recordSize; place >= 0; --place)
            if (std::memcmp (tail.begin() + place, "PK\5\6", 4) == 0)
                return start + place;

        return -1;
    }

    std::optional<std::vector<Entry>> readDirectory (juce::InputStream& stream, const juce::File& folder)
    {
        const auto endStart = findEndRecord (stream);

        if (endStart < 0 || ! stream.setPosition (endStart))
            return {};

        const Record end (stream, 0x06054b50, 22);

        if (! end.isValid || ! stream.setPosition (end.readInt (16)))
            return {};

        std::vector<Entry> entries;

        for (int i = 0; i < end.readShort (10); ++i)
        {
            auto entry = readEntry (stream, folder);

            if (! entry.has_value())
                return {};

            entries.push_back (std::move (*entry));
        }

        if (stream.getPosition() != (juce::int64) end.readInt (16) + end.readInt (12)) // else some are left out
            return {};

        return entries;
    }

    juce::int64 getUnpackedSize (const std::vector<Entry>& entries)
    {
        return std::accumulate (entries.begin(), entries.end(), (juce::int64) 0,
                                [] (auto size, const auto& entry) { return size + entry.size; });
    }

    bool copyChecked (juce::InputStream& source, const Entry& entry, const std::function<bool()>& shouldStop)
    {
        if (entry.target.getParentDirectory().createDirectory().failed() || entry.target.isDirectory() || ! entry.target.deleteFile())
            return false;

        juce::FileOutputStream output (entry.target);
        std::vector<juce::uint8> block (1 << 16);
        juce::uint32 checksum = 0;
        juce::int64 done = 0;

        for (int count; output.openedOk() && (count = source.read (block.data(), (int) block.size())) > 0;)
        {
            if ((done += count) > entry.size || (shouldStop != nullptr && shouldStop()) || ! output.write (block.data(), (size_t) count))
                return false;

            checksum = continueChecksum (checksum, block.data(), count);
        }

        if (! output.openedOk())
            return false;

        output.flush();
        return output.getStatus().wasOk() && entry.target.getSize() == entry.size && checksum == entry.checksum;
    }

    bool unpackEntry (juce::InputStream& stream, const Entry& entry, const std::function<bool()>& shouldStop)
    {
        stream.setPosition (entry.headerStart);
        const Record header (stream, 0x04034b50, 30);

        if (! header.isValid)
            return false;

        // no checksum covers a name, but it stands twice
        if (juce::MemoryBlock name; stream.readIntoMemoryBlock (name, header.readShort (26)) == 0 || name != entry.storedName)
            return false;

        if (entry.isFolder)
            return entry.target.createDirectory().wasOk();

        juce::SubregionStream data (&stream, stream.getPosition() + header.readShort (28), entry.packedSize, false);

        if (! entry.isPacked)
            return copyChecked (data, entry, shouldStop);

        juce::GZIPDecompressorInputStream inflated (&data, false, juce::GZIPDecompressorInputStream::deflateFormat);
        return copyChecked (inflated, entry, shouldStop);
    }
}

bool unpackZip (const juce::File& archive, const juce::File& folder, const std::function<bool()>& shouldStop)
{
    const auto stream = openFile (archive);

    if (stream == nullptr)
        return false;

    const auto entries = readDirectory (*stream, folder);

    if (! entries.has_value() || getUnpackedSize (*entries) > folder.getBytesFreeOnVolume())
        return false;

    juce::int64 packedSize = 0;

    for (const auto& entry : *entries)
        packedSize += entry.packedSize;

    // entries that share their data make terabytes of a small file
    return packedSize <= stream->getTotalLength()
           && std::all_of (entries->begin(), entries->end(), [&] (const auto& entry) { return unpackEntry (*stream, entry, shouldStop); });
}

bool isZipTooLarge (const juce::File& archive, const juce::File& folder)
{
    const auto stream = openFile (archive);
    const auto entries = stream != nullptr ? readDirectory (*stream, folder) : std::nullopt;
    return entries.has_value() && getUnpackedSize (*entries) > folder.getBytesFreeOnVolume();
}
