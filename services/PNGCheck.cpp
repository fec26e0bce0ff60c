#include "services/PNGCheck.h"

juce::MemoryBlock getSoundPNG (const juce::uint8* data, size_t size)
{
    constexpr size_t signatureSize = 8, frameSize = 12; // around each part: its length and name, and a checksum
    juce::MemoryBlock result (data, juce::jmin (size, signatureSize));
    auto hasPicture = false;

    for (auto place = signatureSize; place + frameSize <= size;)
    {
        const size_t length = juce::ByteOrder::bigEndianInt (data + place);
        const std::string_view name (reinterpret_cast<const char*> (data) + place + 4, 4);

        if (length > size - place - frameSize || (place == signatureSize && (name != "IHDR" || length < 8)))
            return {};

        if ((name[0] >= 'A' && name[0] <= 'Z') || name == "tRNS") // a capital marks what is needed
            result.append (data + place, frameSize + length);

        if (name == "IEND")
            return hasPicture ? result : juce::MemoryBlock();

        hasPicture = hasPicture || name == "IDAT";
        place += frameSize + length;
    }

    return {};
}
