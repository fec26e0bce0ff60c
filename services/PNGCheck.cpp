#include "services/PNGCheck.h"

juce::uint64 getNumPixelsOfSoundPNG (const juce::uint8* data, size_t size)
{
    using juce::ByteOrder;
    constexpr size_t signatureSize = 8, frameSize = 12; // around each part: its length, its name, and a checksum behind it
    auto hasPicture = false;

    for (auto place = signatureSize; place + frameSize <= size;)
    {
        const size_t length = ByteOrder::bigEndianInt (data + place);
        const std::string_view name (reinterpret_cast<const char*> (data) + place + 4, 4);

        if (length > size - place - frameSize || (place == signatureSize && (name != "IHDR" || length < 8)))
            return 0;

        if (name == "IEND")
            return hasPicture ? (juce::uint64) ByteOrder::bigEndianInt (data + 16) * ByteOrder::bigEndianInt (data + 20) : 0;

        hasPicture = hasPicture || name == "IDAT";
        place += frameSize + length;
    }

    return 0;
}
