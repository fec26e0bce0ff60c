/*
 * Collects entries, then writes them as a zip archive in one pass. For each item writeToStream
 * notes the offset, lets the item write its header and data, and only then adds its directory
 * entry, which needs the sizes and checksum that writing found out. The directory gathers in
 * memory and follows the last item. Sources are opened and read only at that point, so files and
 * streams must last until then. moveZipTree feeds a builder from an existing archive.
 */
#include "services/zip/ZipBuilder.h"

#include "services/FileReading.h"
#include "services/zip/Checksum.h"

namespace vantrel
{
namespace
{
    constexpr size_t largestShortNumber = 0xffff;
    // The Unix mode of a symbolic link, in the upper half of the attributes where zip tools look
    // for it.
    constexpr juce::uint32 linkAttributes = 0120755u << 16;
    constexpr int blockSize = 65536;

    /** The compressor doesn't tell when its last bytes are refused; this stream does. */
    struct WatchedStream final : juce::OutputStream
    {
        explicit WatchedStream (juce::OutputStream& stream) : target (stream) {}

        bool write (const void* data, size_t size) override
        {
            // A failure sticks: nothing more reaches the target after a refused write.
            hasFailed = hasFailed || ! target.write (data, size);
            return ! hasFailed;
        }

        juce::int64 getPosition() override         { return target.getPosition(); }
        bool setPosition (juce::int64) override    { return false; }
        void flush() override                      {} // a file would wait for the disk after every entry

        juce::OutputStream& target;
        bool hasFailed = false;
    };

    bool writeAll (juce::OutputStream& target, const juce::MemoryOutputStream& bytes)
    {
        return target.write (bytes.getData(), bytes.getDataSize());
    }

    void writeDosTime (juce::OutputStream& out, juce::Time time)
    {
        // The format counts years from 1980 in seven bits, so other times move to the nearest one
        // that fits.
        time = juce::jlimit (juce::Time (1980, 0, 1, 0, 0), juce::Time (2107, 11, 31, 23, 59), time);
        // 13:45:30 gives 13 * 2048 + 45 * 32 + 15 = 28079. Seconds are halved, so an odd one is
        // rounded down. Months count from 0 in JUCE but from 1 here.
        out.writeShort ((short) (time.getHours() * 2048 + time.getMinutes() * 32 + time.getSeconds() / 2));
        out.writeShort ((short) ((time.getYear() - 1980) * 512 + (time.getMonth() + 1) * 32 + time.getDayOfMonth()));
    }

    // A link's data in the archive is the path it points to, not the content of that file. The
    // stream keeps its own copy, as the text ends with this function.
    std::unique_ptr<juce::InputStream> openLinkText (const juce::File& link)
    {
        const auto text = link.getNativeLinkedTarget().replaceCharacter (juce::File::getSeparatorChar(), '/');
        return std::make_unique<juce::MemoryInputStream> (text.toRawUTF8(), text.getNumBytesAsUTF8(), true);
    }
}

//==============================================================================
bool ZipBuilder::Item::write (juce::OutputStream& target, const std::function<bool()>& shouldStop)
{
    const auto start = target.getPosition();

    // Setting the position to where it already is only tests whether the target can seek. If it
    // can't, the data is made in memory first, so that the one header already has the right
    // numbers.
    if (! target.setPosition (start))
    {
        juce::MemoryOutputStream data;
        return writeData (data, shouldStop) && writeLocalHeader (target) && writeAll (target, data);
    }

    // The header is written twice: sizes and checksum are known only after the data.
    if (! writeLocalHeader (target) || ! writeData (target, shouldStop))
        return false;

    const auto end = target.getPosition();
    // The second header covers the first exactly, because only numbers of fixed width have
    // changed. The position must then return to the end for the next entry.
    return target.setPosition (start) && writeLocalHeader (target) && target.setPosition (end);
}

bool ZipBuilder::Item::writeData (juce::OutputStream& target, const std::function<bool()>& shouldStop)
{
    // The stream is used up here, so an entry added as a stream can be written only once; a second
    // attempt finds no source and fails. Files are opened anew.
    auto source = std::move (stream);

    if (source == nullptr && file != juce::File())
        source = isLink ? openLinkText (file) : openFile (file);

    // A stream of unknown length reports a negative number and passes; the check at the end of
    // this function catches it if it grows too long.
    if (source == nullptr || source->getNumBytesRemaining() > largestSize)
        return false;

    const auto start = target.getPosition();
    WatchedStream watched (target);
    std::optional<juce::GZIPCompressorOutputStream> compressor;

    // Zip wants the bare deflate data, without the zlib header and trailer.
    if (isDeflated())
        compressor.emplace (watched, juce::jmin (compressionLevel, 9), juce::GZIPCompressorOutputStream::windowBitsRaw);

    auto& out = compressor.has_value() ? static_cast<juce::OutputStream&> (*compressor) : watched;
    const auto lengthIsKnown = source->getTotalLength() >= 0;
    juce::HeapBlock<juce::uint8> block (blockSize);
    checksum = 0;
    uncompressedSize = 0;

    while (! source->isExhausted())
    {
        const auto numBytes = source->read (block, blockSize);

        // Reading nothing is a normal end if the length is unknown or reached. If bytes should
        // remain, it falls through to the next test and counts as an error.
        if (numBytes == 0 && (! lengthIsKnown || source->getNumBytesRemaining() <= 0))
            break;

        if (numBytes <= 0 || (shouldStop != nullptr && shouldStop()) || ! out.write (block, (size_t) numBytes))
            return false;

        checksum = continueChecksum (checksum, block, numBytes);
        uncompressedSize += numBytes;
    }

    // Destroying the compressor pushes out its last bytes, so this must come before the position
    // is taken and hasFailed is read.
    compressor.reset();
    compressedSize = target.getPosition() - start;
    return ! watched.hasFailed && uncompressedSize <= largestSize;
}

// The run of fields that local header and directory entry have in common, in the format's order.
// In the first local header of an entry the sizes and checksum are still placeholders.
void ZipBuilder::Item::writeSharedFields (juce::MemoryOutputStream& out) const
{
    out.writeShort (10);     // the version needed to extract
    out.writeShort (0x0800); // names are in UTF-8
    out.writeShort (isDeflated() ? 8 : 0);
    writeDosTime (out, time);
    out.writeInt ((int) checksum);
    out.writeInt ((int) compressedSize);
    out.writeInt ((int) uncompressedSize);
    out.writeShort ((short) storedPath.getNumBytesAsUTF8());
    out.writeShort (0);      // no extra field
}

bool ZipBuilder::Item::writeLocalHeader (juce::OutputStream& target) const
{
    juce::MemoryOutputStream out;
    out.writeInt (0x04034b50);
    writeSharedFields (out);
    out << storedPath;
    // The length field has 16 bits; a longer path fails before anything is written.
    return storedPath.getNumBytesAsUTF8() <= largestShortNumber && writeAll (target, out);
}

void ZipBuilder::Item::writeDirectoryEntry (juce::MemoryOutputStream& out) const
{
    out.writeInt (0x02014b50);
    out.writeShort (0x0322);       // made on Unix: else tools pass over the mode
    writeSharedFields (out);
    out.writeRepeatedByte (0, 6);  // length of the comment, first disk, internal attributes
    out.writeInt ((int) (attributes | (isLink ? linkAttributes : 0)));
    out.writeInt ((int) headerOffset);
    out << storedPath;
}

//==============================================================================
void ZipBuilder::addFile (const juce::File& file, int compressionLevel, const juce::String& storedPath,
                          juce::uint32 attributes)
{
    // Time and link status are taken now, the content only when the archive is written.
    items.push_back ({ file, nullptr, storedPath.isEmpty() ? file.getFileName() : storedPath,
                       file.getLastModificationTime(),
                       compressionLevel, attributes == 0 ? regularFile : attributes, file.isSymbolicLink() });
}

// A null stream is accepted here but makes writeToStream fail.
void ZipBuilder::addEntry (std::unique_ptr<juce::InputStream> stream, int compressionLevel,
                           const juce::String& storedPath, juce::Time time, juce::uint32 attributes)
{
    items.push_back ({ {}, std::move (stream), storedPath, time, compressionLevel, attributes, false });
}

bool ZipBuilder::writeToStream (juce::OutputStream& target, double* progress, const std::function<bool()>& shouldStop)
{
    if (items.size() > largestShortNumber)
        return false;

    // Offsets count from the archive's own start, so it may stand behind other data in the target.
    const auto archiveStart = target.getPosition();
    const auto getOffset = [&] { return target.getPosition() - archiveStart; };
    juce::MemoryOutputStream directory;

    for (size_t i = 0; i < items.size(); ++i)
    {
        // Each entry reports its middle: four entries give 0.125, 0.375, 0.625 and 0.875.
        if (progress != nullptr)
            *progress = ((double) i + 0.5) / (double) items.size();

        items[i].headerOffset = getOffset();

        if (! items[i].write (target, shouldStop) || getOffset() > largestSize)
            return false;

        items[i].writeDirectoryEntry (directory);
    }

    // Taken before the end record joins the same buffer, or the size would include it. The offset
    // below is the directory's start for a similar reason: nothing of the directory is in the
    // target yet.
    const auto directorySize = (int) directory.getDataSize();
    directory.writeInt (0x06054b50);
    directory.writeRepeatedByte (0, 4);          // the numbers of two disks
    directory.writeShort ((short) items.size()); // on this disk
    directory.writeShort ((short) items.size());
    directory.writeInt (directorySize);
    directory.writeInt ((int) getOffset());
    directory.writeShort (0);                    // no comment

    if (! writeAll (target, directory))
        return false;

    if (progress != nullptr)
        *progress = 1.0;

    return true;
}

//==============================================================================
void moveZipTree (juce::ZipFile& source, ZipBuilder& builder, const juce::String& sourcePrefix,
                  const juce::String& targetPrefix, bool replaceEveryOccurrence)
{
    const auto withoutSlash = targetPrefix.endsWithChar ('/') ? targetPrefix.dropLastCharacters (1) : targetPrefix;
    // The new prefix ends in a slash exactly if the old one does: "a/" to "b" turns "a/x" into
    // "b/x", and so does "a" to "b/".
    const auto newPrefix = withoutSlash + (sourcePrefix.endsWithChar ('/') ? "/" : "");

    for (int i = 0; i < source.getNumEntries(); ++i)
    {
        const auto& entry = *source.getEntry (i);
        auto name = entry.filename;

        if (! name.startsWith (sourcePrefix))
            continue;

        // For "a/" to "b/", "a/c/a/x" becomes "b/c/b/x" with replaceEveryOccurrence, else
        // "b/c/a/x". With an empty sourcePrefix names stay as they are.
        if (sourcePrefix.isNotEmpty())
            name = replaceEveryOccurrence
                       ? name.replace (sourcePrefix, newPrefix) : newPrefix + name.substring (sourcePrefix.length());

        std::unique_ptr<juce::InputStream> stream (source.createStreamForEntry (i));

        // An entry that yields no stream goes in empty, as a null one would fail the whole
        // archive.
        if (stream == nullptr)
            stream = std::make_unique<juce::MemoryInputStream> (juce::MemoryBlock());

        builder.addEntry (std::move (stream), 9, name, entry.fileTime, entry.externalFileAttributes);
    }
}

} // namespace vantrel
