#include "services/FileFingerprint.h"

#include "services/FileReading.h"

#include <bit>

namespace
{
    using juce::ByteOrder;
    using juce::uint64;

    constexpr uint64 prime1 = 0x9e3779b185ebca87, prime2 = 0xc2b2ae3d27d4eb4f, prime3 = 0x165667b19e3779f9,
                     prime4 = 0x85ebca77c2b2ae63, prime5 = 0x27d4eb2f165667c5;

    constexpr uint64 mix (uint64 sum, uint64 word) noexcept    { return std::rotl (sum + word * prime2, 31) * prime1; }

    /** Takes the bytes in blocks whose sizes, but for the last, are multiples of 32. */
    class XXH64
    {
    public:
        void add (const char* data, size_t size) noexcept
        {
            length += size;

            for (; size >= 32; size -= 32)
                for (auto& lane : lanes)
                {
                    lane = mix (lane, ByteOrder::littleEndianInt64 (data));
                    data += 8;
                }

            rest.assign (data, data + size);
        }

        uint64 finish() const noexcept
        {
            auto sum = prime5;

            if (length >= 32)
            {
                sum = std::rotl (lanes[0], 1) + std::rotl (lanes[1], 7) + std::rotl (lanes[2], 12) + std::rotl (lanes[3], 18);

                for (const auto lane : lanes)
                    sum = (sum ^ mix (0, lane)) * prime1 + prime4;
            }

            sum += length;
            const auto* data = rest.data();
            const auto* const end = data + rest.size();

            for (; end - data >= 8; data += 8)
                sum = std::rotl (sum ^ mix (0, ByteOrder::littleEndianInt64 (data)), 27) * prime1 + prime4;

            for (; end - data >= 4; data += 4)
                sum = std::rotl (sum ^ (ByteOrder::littleEndianInt (data) * prime1), 23) * prime2 + prime3;

            for (; data < end; ++data)
                sum = std::rotl (sum ^ ((unsigned char) *data * prime5), 11) * prime1;

            sum = (sum ^ (sum >> 33)) * prime2;
            sum = (sum ^ (sum >> 29)) * prime3;
            return sum ^ (sum >> 32);
        }

    private:
        std::array<uint64, 4> lanes { prime1 + prime2, prime2, 0, 0 - prime1 };
        uint64 length = 0;
        std::vector<char> rest;
    };
}

juce::String getFingerprint (const juce::File& file, const std::function<bool()>& shouldStop)
{
    constexpr int blockSize = 1 << 18;
    const auto stream = openFile (file);
    juce::HeapBlock<char> block (blockSize);
    XXH64 hash;

    for (auto left = stream != nullptr ? stream->getTotalLength() : -1; left != 0;)
    {
        const auto size = (int) juce::jmin (left, (juce::int64) blockSize);

        if (left < 0 || (shouldStop != nullptr && shouldStop()) || stream->read (block, size) != size)
            return {};

        hash.add (block, (size_t) size);
        left -= size;
    }

    return juce::String::toHexString ((juce::int64) hash.finish()).paddedLeft ('0', 16);
}
