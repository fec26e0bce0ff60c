#include "services/PictureFiles.h"
#include "services/GIFCheck.h"
#include "services/PNGCheck.h"

#include <thread>

using juce::ByteOrder;

/** Each scan of a JPEG file goes over the whole picture again. A dozen is usual; thousands would take hours. */
static bool hasTooManyScans (std::string_view file)
{
    constexpr int mostScans = 200;
    constexpr std::string_view scanMark ("\xff\xda");
    int numScans = 0;

    for (auto place = file.find (scanMark); place != file.npos && numScans <= mostScans; ++numScans)
        place = file.find (scanMark, place + scanMark.size());

    return numScans > mostScans;
}

/** By what the header says; 0 when there is none. */
static juce::uint64 getNumPixelsOfJPEG (const juce::uint8* data, size_t size)
{
    if (hasTooManyScans ({ reinterpret_cast<const char*> (data), size }))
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

static bool isPNG (const juce::uint8* data)    { return std::memcmp (data + 1, "PNG", 3) == 0; }

static juce::uint64 getNumPixels (const juce::uint8* data, size_t size)
{
    if (std::memcmp (data, "GIF", 3) == 0)
        return getNumPixelsOfSoundGIF (data, size);

    if (isPNG (data)) // a sound one
        return (juce::uint64) ByteOrder::bigEndianInt (data + 16) * ByteOrder::bigEndianInt (data + 20);

    return getNumPixelsOfJPEG (data, size);
}

juce::Image decodePicture (const void* data, size_t size, juce::uint64 mostPixels)
{
    constexpr juce::uint64 mostPixelsInAByte = 8 * 1032; // no format packs them more densely than PNG

    if (data == nullptr || size < 4)
        return {};

    juce::MemoryBlock png;

    if (const auto* bytes = static_cast<const juce::uint8*> (data); isPNG (bytes))
    {
        png = getSoundPNG (bytes, size);
        data = png.getData();
        size = png.getSize();
    }

    const auto numPixels = size > 0 ? getNumPixels (static_cast<const juce::uint8*> (data), size) : 0;
    const auto isPlausible = numPixels > 0 && numPixels <= juce::jmin (mostPixels, mostPixelsInAByte * size);
    return isPlausible ? juce::ImageFileFormat::loadFrom (data, size) : juce::Image();
}

juce::Image shrinkPicture (juce::Image picture, int longestEdge)
{
    const auto shrink = [&picture] (double factor)
    {
        picture = picture.rescaled (juce::jmax (1, juce::roundToInt (picture.getWidth() * factor)),
                                    juce::jmax (1, juce::roundToInt (picture.getHeight() * factor)));
    };

    const auto getLength = [&picture] { return juce::jmax (picture.getWidth(), picture.getHeight()); };

    while (getLength() > 2 * longestEdge) // in one step most pixels would not count
        shrink (0.5);

    if (getLength() > longestEdge)
        shrink ((double) longestEdge / getLength());

    return picture;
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

std::vector<juce::Image> loadCachedPictures (const std::vector<juce::File>& files)
{
    std::vector<juce::Image> pictures (files.size());
    std::atomic<size_t> next { 0 };

    const auto work = [&]
    {
        for (auto i = next++; i < files.size(); i = next++)
            pictures[i] = loadCachedPicture (files[i]);
    };

    std::vector<std::thread> helpers;

    for (size_t i = 1; i < juce::jmin (files.size(), (size_t) juce::SystemStats::getNumCpus()); ++i)
        helpers.emplace_back (work);

    work();

    for (auto& helper : helpers)
        helper.join();

    return pictures;
}
