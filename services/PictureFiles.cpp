#include "services/PictureFiles.h"
#include "services/GIFCheck.h"

/** By what the header says; 0 for a format whose header we don't know. */
static juce::uint64 getNumPixels (const juce::uint8* data, size_t size)
{
    using juce::ByteOrder;

    if (size >= 24 && std::memcmp (data + 1, "PNG", 3) == 0)
        return (juce::uint64) ByteOrder::bigEndianInt (data + 16) * ByteOrder::bigEndianInt (data + 20);

    if (size < 4 || data[0] != 0xff || data[1] != 0xd8)
        return 0;

    for (size_t place = 2; place + 9 <= size;)
    {
        const auto marker = data[place + 1];

        if (data[place] != 0xff || marker == 0xff)
            ++place;
        else if (marker >= 0xc0 && marker <= 0xcf && marker != 0xc4 && marker != 0xc8 && marker != 0xcc) // a frame
            return (juce::uint64) ByteOrder::bigEndianShort (data + place + 5) * ByteOrder::bigEndianShort (data + place + 7);
        else
            place += 2 + (marker >= 0xd0 && marker <= 0xd9 ? 0u : ByteOrder::bigEndianShort (data + place + 2));
    }

    return 0;
}

juce::Image decodePicture (const void* data, size_t size)
{
    constexpr juce::uint64 mostPixels = 100'000'000;

    if (data == nullptr || size < 4)
        return {};

    const auto* bytes = static_cast<const juce::uint8*> (data);
    const auto isGIF = std::memcmp (bytes, "GIF", 3) == 0;
    const auto numPixels = isGIF ? getNumPixelsOfSoundGIF (bytes, size) : getNumPixels (bytes, size);

    if (numPixels > mostPixels || (isGIF && numPixels == 0))
        return {};

    return juce::ImageFileFormat::loadFrom (data, size);
}

juce::Image loadPicture (const juce::File& file)
{
    juce::MemoryBlock data;
    return file.existsAsFile() && file.loadFileAsData (data) ? decodePicture (data.getData(), data.getSize()) : juce::Image();
}

juce::Image loadCachedPicture (const juce::File& file)
{
    const auto key = file.hashCode64();
    auto image = juce::ImageCache::getFromHashCode (key);

    if (image.isNull())
    {
        image = loadPicture (file);
        juce::ImageCache::addImageToCache (image, key);
    }

    return image;
}
