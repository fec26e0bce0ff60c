/*
 * Calculates the checksum with lookup tables, eight bytes at a time and the rest singly: 20 bytes
 * take two big steps and four small ones.
 */
#include "services/zip/Checksum.h"

juce::uint32 continueChecksum (juce::uint32 checksum, const juce::uint8* bytes, int numBytes)
{
    // Eight bytes at a step, with a table for each.
    static const auto tables = []
    {
        std::array<std::array<juce::uint32, 256>, 8> result;

        for (juce::uint32 byte = 0; byte < 256; ++byte)
        {
            auto value = byte;

            // The value carries over from table to table, so table n holds the effect of a byte
            // with n zero bytes behind it.
            for (auto& table : result)
            {
                for (int bit = 0; bit < 8; ++bit)
                    value = (value >> 1) ^ ((value & 1) != 0 ? 0xedb88320 : 0);

                table[byte] = value;
            }
        }

        return result;
    }();

    // Undoes the inversion of the last return, so that pieces chain as if they were one.
    auto state = ~checksum;

    for (; numBytes >= 8; numBytes -= 8, bytes += 8)
    {
        const auto word = juce::ByteOrder::littleEndianInt64 (bytes) ^ state;
        state = 0;

        // The first byte has seven behind it in the word, hence table 7.
        for (size_t i = 0; i < 8; ++i)
            state ^= tables[7 - i][(word >> (8 * i)) & 0xff];
    }

    while (--numBytes >= 0)
        state = (state >> 8) ^ tables[0][(state ^ *bytes++) & 0xff];

    return ~state;
}
