#include "services/ChunkLengths.h"

namespace
{
    struct Format
    {
        std::string_view headName, soundName;
        bool isBigEndian;

        juce::uint32 getLength (const char* bytes) const noexcept
        {
            return isBigEndian ? juce::ByteOrder::bigEndianInt (bytes) : juce::ByteOrder::littleEndianInt (bytes);
        }

        ChunkLength createLength (juce::int64 position, juce::int64 length) const noexcept
        {
            const auto value = (juce::uint32) length;
            const auto stored = isBigEndian ? juce::ByteOrder::swapIfLittleEndian (value) : juce::ByteOrder::swapIfBigEndian (value);
            return { position, std::bit_cast<std::array<juce::uint8, 4>> (stored) };
        }
    };

    std::optional<Format> findFormat (juce::InputStream& stream)
    {
        char header[12] {};
        stream.setPosition (0);
        stream.read (header, sizeof (header));
        const std::string_view outer (header, 4), inner (header + 8, 4);

        if (outer == "RIFF" && inner == "WAVE")
            return Format { "fmt ", "data", false };

        if (outer == "FORM" && (inner == "AIFF" || inner == "AIFC"))
            return Format { "COMM", "SSND", true };

        return {};
    }

    /** How many bytes from here the sound or what describes it begins; all that are left when neither comes. */
    juce::int64 findNext (juce::InputStream& stream, const Format& format)
    {
        constexpr int farthest = 1 << 20;
        const auto rest = stream.getNumBytesRemaining();
        juce::MemoryBlock block;
        stream.readIntoMemoryBlock (block, farthest);
        const std::string_view bytes (static_cast<const char*> (block.getData()), block.getSize());

        for (size_t place = 0; place + 8 <= bytes.size(); place += 2)
            if (const auto name = bytes.substr (place, 4); name == format.headName || name == format.soundName)
                if (const auto length = format.getLength (bytes.data() + place + 4); length > 0 && (juce::int64) (place + 8 + length) <= rest)
                    return (juce::int64) place;

        return rest;
    }
}

std::vector<ChunkLength> findOverlongChunks (juce::InputStream& source)
{
    const auto format = findFormat (source);

    if (! format.has_value())
        return {};

    std::vector<ChunkLength> result;
    juce::BufferedInputStream stream (source, 4096);
    const auto end = stream.getTotalLength();
    auto hasSound = false;

    for (juce::int64 place = 12; place + 8 <= end;)
    {
        char header[8] {};
        stream.setPosition (place);
        stream.read (header, sizeof (header));

        const auto isSound = std::string_view (header, 4) == format->soundName;
        juce::int64 length = format->getLength (header + 4);

        if (const auto rest = end - place - 8; length > rest && ! isSound)
        {
            length = hasSound ? rest : findNext (stream, *format);
            result.push_back (format->createLength (place + 4, length));
        }

        hasSound = hasSound || isSound;
        place += 8 + length + (length & 1);
    }

    return result;
}
