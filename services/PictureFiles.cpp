#include "services/PictureFiles.h"

#include "services/FileReading.h"
#include "services/FileVersion.h"
#include "services/GIFCheck.h"
#include "services/PNGCheck.h"

#include <thread>

using juce::ByteOrder;

/** By what the header says; 0 when there is none. Each scan goes over the whole picture again: a dozen is usual, and
    a file with thousands, which would take hours, counts as damaged. */
static juce::uint64 getNumPixelsOfJPEG (std::string_view file)
{
    constexpr int mostScans = 200;
    juce::uint64 numPixels = 0;
    int numScans = 0;

    for (auto place = file.find ('\xff', 2); place != file.npos && place + 9 <= file.size();
         place = file.find ('\xff', place))
    {
        const auto* part = reinterpret_cast<const juce::uint8*> (file.data()) + place;
        const auto marker = part[1];

        if (marker == 0xd9) // the end; phones put a film behind it
            break;

        if (marker <= 1 || marker == 0xff || (marker >= 0xd0 && marker <= 0xd8)) // these stand alone
        {
            ++place;
            continue;
        }

        if (marker == 0xda && ++numScans > mostScans)
            return 0;

        const auto isFrame = marker >= 0xc0 && marker <= 0xcf && marker != 0xc4 && marker != 0xc8 && marker != 0xcc;

        if (isFrame && numPixels == 0)
            numPixels = (juce::uint64) ByteOrder::bigEndianShort (part + 5) * ByteOrder::bigEndianShort (part + 7);

        place += 2u + ByteOrder::bigEndianShort (part + 2);
    }

    return numPixels;
}

static bool isPNG (const juce::uint8* data)    { return std::memcmp (data + 1, "PNG", 3) == 0; }

static juce::uint64 getNumPixels (const juce::uint8* data, size_t size)
{
    if (std::memcmp (data, "GIF", 3) == 0)
        return getNumPixelsOfSoundGIF (data, size);

    if (isPNG (data)) // a sound one
        return (juce::uint64) ByteOrder::bigEndianInt (data + 16) * ByteOrder::bigEndianInt (data + 20);

    return getNumPixelsOfJPEG ({ reinterpret_cast<const char*> (data), size });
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

juce::Image decodeCover (const void* data, size_t size)
{
    return shrinkPicture (decodePicture (data, size, 25'000'000), longestCoverEdge);
}

juce::Image loadPicture (const juce::File& file)
{
    const auto data = loadFile (file);
    return decodePicture (data.getData(), data.getSize());
}

juce::Image findCachedPicture (const juce::File& file)
{
    return juce::ImageCache::getFromHashCode (FileVersion (file).getHashWith (file));
}

juce::Image loadCachedPicture (const juce::File& file)
{
    const auto key = FileVersion (file).getHashWith (file);
    auto image = juce::ImageCache::getFromHashCode (key);

    if (image.isNull())
    {
        image = loadPicture (file);
        juce::ImageCache::addImageToCache (image, key);
    }

    return image;
}

std::vector<juce::Image> loadSideBySide (const std::vector<std::function<juce::Image()>>& loaders)
{
    std::vector<juce::Image> pictures (loaders.size());
    std::atomic<size_t> next { 0 };

    const auto work = [&]
    {
        for (auto i = next++; i < loaders.size(); i = next++)
            pictures[i] = loaders[i]();
    };

    std::vector<std::thread> helpers;

    for (size_t i = 1; i < juce::jmin (loaders.size(), (size_t) juce::SystemStats::getNumCpus()); ++i)
        helpers.emplace_back (work);

    work();

    for (auto& helper : helpers)
        helper.join();

    return pictures;
}
