#include "services/GIFCheck.h"

namespace
{
    /** Bytes in order; past the end it reads zeros and says so. */
    struct Reader
    {
        const juce::uint8* data;
        size_t size, place = 0;

        bool isPastEnd() const noexcept    { return place > size; }
        int readByte() noexcept            { return place < size ? data[place++] : (++place, 0); }
        int readShort() noexcept           { const auto low = readByte(); return low | (readByte() << 8); }

        void skipPalette (int flags) noexcept
        {
            if ((flags & 0x80) != 0)
                place += 3u * (size_t) (2 << (flags & 7));
        }

        void skipBlocks() noexcept
        {
            while (const auto length = readByte())
                place += (size_t) length;
        }
    };

    /** Codes of growing width, in blocks of up to 255 bytes. */
    struct CodeReader
    {
        Reader& reader;
        int bits = 0, numBits = 0, leftInBlock = 0;

        /** -1 at the end of the data. */
        int read (int width) noexcept
        {
            for (; numBits < width; numBits += 8, --leftInBlock)
            {
                if (leftInBlock == 0 && (leftInBlock = reader.readByte()) == 0)
                    return -1;

                bits |= reader.readByte() << numBits;

                if (reader.isPastEnd())
                    return -1;
            }

            const auto code = bits & ((1 << width) - 1);
            bits >>= width;
            numBits -= width;
            return code;
        }
    };

    bool areCodesSound (Reader& reader, juce::uint64 numPixels)
    {
        constexpr int mostCodes = 4096;
        const auto literalBits = reader.readByte();

        if (literalBits < 1 || literalBits > 8)
            return false;

        const auto clearCode = 1 << literalBits, endCode = clearCode + 1;
        std::array<int, mostCodes> lengths; // pixels behind each code
        lengths.fill (1);

        CodeReader codes { reader };
        int width = literalBits + 1, next = clearCode + 2, last = -1;

        for (juce::uint64 painted = 0; painted < numPixels;)
        {
            const auto code = codes.read (width);

            if (code == clearCode)
            {
                width = literalBits + 1;
                next = clearCode + 2;
                last = -1;
                continue;
            }

            if (code < 0 || code == endCode || code > next || (last < 0 && code >= clearCode))
                return false;

            if (last >= 0 && next < mostCodes)
            {
                lengths[(size_t) next] = lengths[(size_t) last] + 1;

                if (++next >= (1 << width) && width < 12)
                    ++width;
            }

            painted += (juce::uint64) lengths[(size_t) code];
            last = code;
        }

        return true;
    }
}

juce::uint64 getNumPixelsOfSoundGIF (const juce::uint8* data, size_t size)
{
    Reader reader { data, size, 10 };
    const auto flags = reader.readByte();
    reader.place += 2;
    reader.skipPalette (flags);

    while (! reader.isPastEnd())
    {
        const auto block = reader.readByte();

        if (block == '!')
        {
            reader.readByte();
            reader.skipBlocks();
        }
        else if (block == ',')
        {
            reader.place += 4;
            const auto numPixels = (juce::uint64) reader.readShort() * (juce::uint64) reader.readShort();
            reader.skipPalette (reader.readByte());
            return areCodesSound (reader, numPixels) ? numPixels : 0;
        }
        else
        {
            return 0;
        }
    }

    return 0;
}
