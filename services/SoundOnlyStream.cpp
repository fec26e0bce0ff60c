/*
 * Wraps a WAV or AIFF stream so that a reader meets a newly built head, followed by the sound
 * bytes of the source. The first twelve bytes decide the format; without a match the source goes
 * back rewound. Otherwise readChunks notes where the descriptions and the sound lie, createHead
 * copies the descriptions into memory with corrected lengths, and SpliceStream joins that head to
 * the sound, which stays in the source. The byte order and chunk names in Format steer each of
 * these steps.
 */
#include "services/SoundOnlyStream.h"

namespace
{
    /** Both formats consist of chunks: a name, a length, the content. */
    struct Format
    {
        juce::uint32 readLength (const char* bytes) const noexcept
        {
            return isBigEndian ? juce::ByteOrder::bigEndianInt (bytes) : juce::ByteOrder::littleEndianInt (bytes);
        }

        // The field has 32 bits, so the cast drops whatever a longer length has above them.
        void writeLength (juce::OutputStream& stream, juce::int64 length) const
        {
            isBigEndian ? stream.writeIntBigEndian ((int) length) : stream.writeInt ((int) length);
        }

        bool describesSound (std::string_view name) const noexcept
        {
            return name == descriptionName || name == "ds64";
        }

        std::string_view descriptionName, soundName;
        bool isBigEndian;
    };

    // Needs at least eight characters, since substr throws when it starts beyond the end. The four
    // bytes between the two names are the stated length, which has no say here.
    std::optional<Format> findFormat (std::string_view header)
    {
        const auto outer = header.substr (0, 4), inner = header.substr (8, 4);

        if ((outer == "RIFF" || outer == "RF64") && inner == "WAVE")
            return Format { "fmt ", "data", false };

        if (outer == "FORM" && (inner == "AIFF" || inner == "AIFC"))
            return Format { "COMM", "SSND", true };

        return {};
    }

    /** Behind a chunk that claims more than the rest of the file: how far away the next one is that counts. */
    juce::int64 findNext (juce::InputStream& stream, const Format& format)
    {
        constexpr int farthest = 1 << 20;
        const auto rest = stream.getNumBytesRemaining();
        juce::MemoryBlock block;
        stream.readIntoMemoryBlock (block, farthest);
        const std::string_view bytes (static_cast<const char*> (block.getData()), block.getSize());

        // Chunks start at even places, hence the step of two. A name can turn up by chance among
        // other bytes, so its length must also be positive and fit into the rest. With the stream
        // at 20 and "data" at 46, the result is 26.
        for (size_t place = 0; place + 8 <= bytes.size(); place += 2)
        {
            const auto name = bytes.substr (place, 4);
            const auto length = (juce::int64) format.readLength (bytes.data() + place + 4);

            if ((format.describesSound (name) || name == format.soundName)
                 && length > 0 && (juce::int64) place + 8 + length <= rest)
                return (juce::int64) place;
        }

        // Skipping the whole rest ends the loop in readChunks.
        return rest;
    }

    /** New bytes at the front, and then a part of the source. */
    struct SpliceStream final : juce::InputStream
    {
        SpliceStream (juce::MemoryBlock newHead, std::unique_ptr<juce::InputStream> stream,
                      juce::Range<juce::int64> part)
            : head (std::move (newHead)), source (std::move (stream)), sourceStart (part.getStart()),
              totalLength (getHeadSize() + part.getLength()) {}

        juce::int64 getTotalLength() override    { return totalLength; }
        juce::int64 getPosition() override       { return position; }
        bool isExhausted() override              { return position >= totalLength; }

        bool setPosition (juce::int64 newPosition) override
        {
            position = juce::jlimit ((juce::int64) 0, totalLength, newPosition);
            return true;
        }

        // Serves the head first and fills up from the source. With a head of 60 bytes and a sound
        // from 100 on, 30 bytes wanted at position 50 are 10 from the head and 20 from place 100
        // of the source.
        int read (void* bytes, int size) override
        {
            auto* target = static_cast<char*> (bytes);
            size = (int) juce::jlimit ((juce::int64) 0, totalLength - position, (juce::int64) size);
            const auto numFromHead = (int) juce::jlimit ((juce::int64) 0, (juce::int64) size, getHeadSize() - position);
            // Behind the head, position would point outside the block, so the offset falls back to
            // 0 when nothing is copied.
            std::copy_n (head.begin() + (numFromHead > 0 ? position : 0), numFromHead, target);
            position += numFromHead;

            if (numFromHead >= size)
                return numFromHead;

            // Reading straight on needs no jump. The first read usually does, because the search
            // for chunks left the source somewhere else.
            if (const auto place = sourceStart + position - getHeadSize(); source->getPosition() != place)
                source->setPosition (place);

            const auto numFromSource = source->read (target + numFromHead, size - numFromHead);
            position += numFromSource;
            return numFromHead + numFromSource;
        }

        juce::int64 getHeadSize() const    { return (juce::int64) head.getSize(); }

        // Has to be declared before totalLength: members are set up in this order, and the total
        // is worked out from the head's size.
        const juce::MemoryBlock head;
        const std::unique_ptr<juce::InputStream> source;
        const juce::int64 sourceStart, totalLength;
        juce::int64 position = 0;
    };

    /** What a player needs of a file. */
    struct Contents
    {
        struct Description
        {
            std::string name;
            juce::int64 start, length;
        };

        std::vector<Description> descriptions;
        juce::Range<juce::int64> sound;
    };

    /** Places and lengths alone; each may claim anything. */
    Contents readChunks (juce::InputStream& stream, const Format& format)
    {
        constexpr int headerSize = 8, firstChunk = 12;
        constexpr juce::int64 longestDescription = 1 << 16;

        const auto end = stream.getTotalLength();
        // An empty range at the end stands for "no sound found".
        Contents contents { {}, { end, end } };
        char header[headerSize] {};
        stream.setPosition (4);
        stream.read (header, 4);
        const auto statedEnd = headerSize + (juce::int64) format.readLength (header);
        juce::int64 longLength = 0; // that of a sound beyond 4 GB stands elsewhere

        for (juce::int64 place = firstChunk; place + headerSize <= end;)
        {
            // Needed on each round, since findNext and the "ds64" branch leave the stream
            // elsewhere.
            stream.setPosition (place);
            stream.read (header, headerSize);
            place += headerSize;

            if (header[0] == 0) // room that a recorder had reserved, maybe gigabytes
                break;

            const std::string_view name (header, 4);
            const auto isSound = name == format.soundName;
            juce::int64 length = format.readLength (header + 4);

            // With a stated length of 36, statedEnd is 44; a sound of length 0 whose content
            // starts at 44 then takes everything up to the end. Had the file stated more, the 0
            // would be believed. Another chunk that claims too much is searched for its successor,
            // but once the sound is found the rest is skipped.
            if (isSound && length == 0 && statedEnd <= place) // the recorder never came to write how long it is
                length = end - place;
            else if (length > end - place && ! isSound)
                length = contents.sound.isEmpty() ? findNext (stream, format) : end - place;

            if (isSound && contents.sound.isEmpty())
            {
                // The largest 32-bit value says that the real length is in "ds64", which must
                // therefore have come earlier in the file.
                if (longLength > 0 && length == std::numeric_limits<juce::uint32>::max())
                    length = longLength;

                contents.sound = { place, juce::jmin (end, place + length) };
            }
            else if (format.describesSound (name))
            {
                // Just the copy is cut to 64 KiB; the walk still goes on by the full length.
                contents.descriptions.push_back ({ std::string (name), place, juce::jmin (length, longestDescription) });

                if (name == "ds64")
                {
                    // The first eight bytes are the length of the whole file, the next eight that
                    // of the sound.
                    stream.setPosition (place + 8);
                    longLength = juce::jlimit ((juce::int64) 0, end, stream.readInt64());
                }
            }

            // Chunks are padded to even lengths: after 5 bytes of content the next header is 6
            // further on.
            place += length + (length & 1);
        }

        return contents;
    }

    /** All that stands before the sound, with lengths that are true. */
    juce::MemoryBlock createHead (juce::InputStream& stream, const Format& format, const Contents& contents)
    {
        juce::MemoryOutputStream head;
        stream.setPosition (0);
        head.writeFromInputStream (stream, 12);

        const auto writeName = [&head] (std::string_view name) { head.write (name.data(), name.size()); };

        // Descriptions that stood behind the sound move in front of it, so a reader knows the
        // format before it reaches the sound.
        for (const auto& description : contents.descriptions)
        {
            writeName (description.name);
            format.writeLength (head, description.length);
            stream.setPosition (description.start);
            head.writeFromInputStream (stream, description.length);
            head.writeRepeatedByte (0, (size_t) (description.length & 1));
        }

        if (! contents.sound.isEmpty())
        {
            writeName (format.soundName);
            format.writeLength (head, contents.sound.getLength());
        }

        auto bytes = head.getMemoryBlock();

        if (std::memcmp (bytes.begin(), "RF64", 4) != 0) // which has its length elsewhere
        {
            constexpr juce::int64 longest = std::numeric_limits<int>::max();
            juce::MemoryOutputStream length;
            // The stated length leaves out the first eight bytes: a head of 44 with a sound of
            // 1000 gives 1036. The cap keeps the number positive as a signed 32-bit one.
            format.writeLength (length, juce::jmin (longest, (juce::int64) bytes.getSize() - 8 + contents.sound.getLength()));
            bytes.copyFrom (length.getData(), 4, 4);
        }

        return bytes;
    }
}

std::unique_ptr<juce::InputStream> createSoundOnlyStream (std::unique_ptr<juce::InputStream> source)
{
    // Borrows the source without owning it, which must not be null and should stand at its start.
    juce::BufferedInputStream stream (*source, 4096);
    char header[12] {};
    stream.read (header, sizeof (header));
    const auto format = findFormat ({ header, sizeof (header) });

    if (! format.has_value())
    {
        source->setPosition (0);
        return source;
    }

    const auto contents = readChunks (stream, *format);
    auto head = createHead (stream, *format, contents);
    // The source is handed over last, since readChunks and createHead still read from it through
    // the buffer.
    return std::make_unique<SpliceStream> (std::move (head), std::move (source), contents.sound);
}
