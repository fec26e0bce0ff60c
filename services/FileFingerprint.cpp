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
}

Fingerprint::Fingerprint() : lanes { prime1 + prime2, prime2, 0, 0 - prime1 } {}

void Fingerprint::addBlock (const char* block) noexcept
{
    for (auto& lane : lanes)
    {
        lane = mix (lane, ByteOrder::littleEndianInt64 (block));
        block += 8;
    }
}

void Fingerprint::add (const void* bytes, size_t size)
{
    const auto* data = static_cast<const char*> (bytes);
    length += size;

    if (! rest.empty())
    {
        const auto numMissing = juce::jmin (size, blockSize - rest.size());
        rest.insert (rest.end(), data, data + numMissing);
        data += numMissing;
        size -= numMissing;

        if (rest.size() < blockSize)
            return;

        addBlock (rest.data());
    }

    for (; size >= blockSize; size -= blockSize, data += blockSize)
        addBlock (data);

    rest.assign (data, data + size);
}

juce::String Fingerprint::get() const
{
    auto sum = prime5;

    if (length >= blockSize)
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
    return juce::String::toHexString ((juce::int64) (sum ^ (sum >> 32))).paddedLeft ('0', 16);
}

juce::String getFingerprint (const juce::File& file, const std::function<bool()>& shouldStop)
{
    const auto stream = openFile (file);
    return stream != nullptr ? getFingerprint (*stream, shouldStop) : juce::String();
}

juce::String getFingerprint (juce::InputStream& stream, const std::function<bool()>& shouldStop)
{
    constexpr int bufferSize = 1 << 18;
    juce::HeapBlock<char> buffer (bufferSize);
    Fingerprint fingerprint;

    for (auto left = stream.getTotalLength() - stream.getPosition(); left != 0;)
    {
        const auto size = (int) juce::jmin (left, (juce::int64) bufferSize);

        if (left < 0 || (shouldStop != nullptr && shouldStop()) || stream.read (buffer, size) != size)
            return {};

        fingerprint.add (buffer, (size_t) size);
        left -= size;
    }

    return fingerprint.get();
}
