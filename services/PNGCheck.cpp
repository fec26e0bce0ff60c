#include "services/PNGCheck.h"

juce::MemoryBlock getSoundPNG (const juce::uint8* data, size_t size)
{
    constexpr size_t signatureSize = 8, frameSize = 12; // around each part: its length and name, and a checksum
    juce::MemoryBlock result (size); // a block moves when it grows, and a large picture has thousands of parts
    auto* const start = static_cast<juce::uint8*> (result.getData());
    auto* end = std::copy_n (data, juce::jmin (size, signatureSize), start);
    auto hasPicture = false;

    for (auto place = signatureSize; place + frameSize <= size;)
    {
        const size_t length = juce::ByteOrder::bigEndianInt (data + place);
        const std::string_view name (reinterpret_cast<const char*> (data) + place + 4, 4);

        if (length > size - place - frameSize || (place == signatureSize && (name != "IHDR" || length < 8)))
            return {};

        if ((name[0] >= 'A' && name[0] <= 'Z') || name == "tRNS") // a capital marks what is needed
            end = std::copy_n (data + place, frameSize + length, end);

        if (name == "IEND")
        {
            result.setSize (hasPicture ? (size_t) (end - start) : 0);
            return result;
        }

        hasPicture = hasPicture || name == "IDAT";
        place += frameSize + length;
    }

    return {};
}
