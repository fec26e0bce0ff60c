/*
 * Saves trees as XML, loads them again, and turns pictures into text that fits into such a file.
 * Saving mends names that XML can't hold and writes through replaceFile; loading decodes the text,
 * parses it and drops loose text before building the tree. Picture bytes become a count, a dot and
 * letters of six bits each, which getDataFromString reverses. Decoded pictures are shared through
 * the framework's image cache, under a key made from their text.
 */
#include "services/TreeFiles.h"

#include "services/FileReading.h"
#include "services/FileReplacement.h"
#include "services/PictureFiles.h"
#include "services/TextDecoding.h"
#include "services/XmlNames.h"
#include "services/XmlText.h"

static bool hasOnlyStorableNames (const juce::ValueTree& tree)
{
    if (! isStorableXmlName (tree.getType().toString()))
        return false;

    for (int i = 0; i < tree.getNumProperties(); ++i)
        if (! isStorableXmlName (tree.getPropertyName (i).toString()))
            return false;

    for (const auto& child : tree)
        if (! hasOnlyStorableNames (child))
            return false;

    return true;
}

// Builds a mended copy from the top down and leaves the caller's tree untouched. Children keep
// their order, and those with a bad type stay under the name from getStoredImageName.
static juce::ValueTree withStorableNames (const juce::ValueTree& tree)
{
    const auto type = tree.getType().toString();
    juce::ValueTree result { isStorableXmlName (type) ? tree.getType() : juce::Identifier (getStoredImageName (type)) };

    for (int i = 0; i < tree.getNumProperties(); ++i)
        if (const auto name = tree.getPropertyName (i); isStorableXmlName (name.toString()))
            result.setProperty (name, tree[name], nullptr);

    for (const auto& child : tree)
        result.appendChild (withStorableNames (child), nullptr);

    return result;
}

bool writeValueTree (const juce::ValueTree& tree, juce::OutputStream& stream)
{
    // The copy is made just for trees that need it; the check walks the whole tree first.
    const auto xml = (hasOnlyStorableNames (tree) ? tree : withStorableNames (tree)).createXml();
    return xml != nullptr && writeXml (*xml, stream);
}

bool saveValueTree (const juce::ValueTree& tree, const juce::File& file, bool)
{
    return tree.isValid() && replaceFile (file, [&] (auto& stream) { return writeValueTree (tree, stream); });
}

juce::ValueTree loadValueTree (const juce::File& file)    { return parseValueTree (loadText (file)); }

/** Trees can't hold text between tags; damaged files do. */
static void removeLooseText (juce::XmlElement& element)
{
    element.deleteAllTextElements();

    for (auto* child : element.getChildIterator())
        removeLooseText (*child);
}

juce::ValueTree parseValueTree (const juce::String& text)
{
    const std::string_view letters (text.toRawUTF8());
    // Line breaks after the last tag are fine, but a text cut off as in "<A b=" ends in "=" and
    // gives an invalid tree.
    const auto last = letters.find_last_not_of (" \t\r\n");

    // the parser takes a file that ends inside its first tag for a whole one without content
    const auto xml = last != letters.npos && letters[last] == '>' ? parseXml (text) : nullptr;

    if (xml == nullptr)
        return {};

    removeLooseText (*xml);
    return juce::ValueTree::fromXml (*xml);
}

juce::ValueTree loadInstrumentFromDisk (const juce::File& file)
{
    const auto tree = loadValueTree (file);
    return tree.hasType ("VANTREL_STATE") ? tree : juce::ValueTree();
}

juce::String getStringFromImage (const juce::Image& image, const juce::File& sourceFile)
{
    if (! image.isValid())
        return {};

    juce::JPEGImageFormat jpeg;
    juce::PNGImageFormat png;
    auto& format = sourceFile.hasFileExtension ("jpg;jpeg") ? static_cast<juce::ImageFileFormat&> (jpeg) : png;

    juce::MemoryOutputStream data;

    if (! format.writeImageToStream (image, data))
        return {};

    return getStringFromData (data.getMemoryBlock());
}

// Both functions that use the cache must take the key from here, or a picture stored by one isn't
// found by the other. The hash holds for this run of the program, so don't save it.
static juce::int64 getKey (const juce::String& text)    { return (juce::int64) std::hash<std::string_view>() (text.toRawUTF8()); }

juce::String getStringFromPictureFile (const juce::File& file)
{
    const auto bytes = loadFile (file);
    // A picture that is already in memory spares the decoding; the bytes are still needed for the
    // text.
    const auto shown = findCachedPicture (file);
    const auto picture = shown.isValid() ? shown : decodePicture (bytes.getData(), bytes.getSize());

    if (! picture.isValid())
        return {};

    juce::MemoryInputStream stream (bytes, false);
    auto* format = juce::ImageFileFormat::findImageFormatForStream (stream);
    // PNG and JPEG bytes are kept as they are, which avoids a loss by compressing twice. Any other
    // format that could be decoded is written anew.
    const auto isStorable = format != nullptr && (format->getFormatName() == "PNG" || format->getFormatName() == "JPEG");
    const auto text = isStorable ? getStringFromData (bytes) : getStringFromImage (picture, file);

    if (shown.isValid()) // whoever shows the file's picture is about to show that of the text
        juce::ImageCache::addImageToCache (shown, getKey (text));

    return text;
}

static constexpr std::string_view letters = ".ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+"; // six bits each

juce::String getStringFromData (const juce::MemoryBlock& data)
{
    // Rounded up to whole letters: 1 byte takes 2, 2 bytes take 3, and 3 bytes take 4.
    const auto numBytes = data.getSize(), numLetters = (numBytes * 8 + 5) / 6;

    juce::String text (juce::String ((juce::uint64) numBytes) + ".");
    const auto start = text.getNumBytesAsUTF8();
    // Must come before the address is taken, since it can move the text. The extra byte is for the
    // closing null.
    text.preallocateBytes (start + numLetters + 1);
    auto* target = text.getCharPointer().getAddress() + start;

    const auto write = [&] (const juce::uint8* three, size_t count)
    {
        // The first byte holds the lowest bits. Bytes 1, 2, 3 give 197121, in groups of six bits
        // 1, 8, 48, 0, so the text is "3.AHv.".
        const auto bits = three[0] | (unsigned) three[1] << 8 | (unsigned) three[2] << 16;

        for (size_t i = 0; i < count; ++i)
            *target++ = letters[bits >> (6 * i) & 63];
    };

    const auto* bytes = static_cast<const juce::uint8*> (data.getData());
    const auto* end = bytes + numBytes;

    for (; end - bytes >= 3; bytes += 3)
        write (bytes, 4);

    juce::uint8 rest[3] {};
    std::copy (bytes, end, rest);
    // One byte left over writes 2 letters, two write 3, none writes 0. The zeros in rest fill the
    // bits that have no byte.
    write (rest, numLetters % 4);
    *target = 0;
    return text;
}

juce::MemoryBlock getDataFromString (const juce::String& text)
{
    static const auto values = []
    {
        std::array<int, 256> all;
        all.fill (-1);

        for (size_t i = 0; i < letters.size(); ++i)
            all[(juce::uint8) letters[i]] = (int) i;

        return all;
    }();

    // It may claim to hold any number of bytes
    const std::string_view characters (text.toRawUTF8());
    const auto dot = characters.find ('.');
    const auto numBytes = text.getLargeIntValue();

    // A byte needs more than one letter, so a count above the length of the text can't be true;
    // refusing it also bounds the memory reserved below.
    if (dot == characters.npos || numBytes <= 0 || numBytes > (juce::int64) characters.size())
        return {};

    juce::MemoryBlock data ((size_t) numBytes, true);
    auto* target = static_cast<juce::uint8*> (data.getData());
    const auto* end = target + numBytes;
    unsigned bits = 0;
    int numBits = 0;

    for (const auto character : characters.substr (dot + 1))
    {
        const auto value = values[(juce::uint8) character];

        if (value < 0)
            continue;

        // New bits go above those still waiting. For "3.AHv.", A and H make 513 in 12 bits: byte 1
        // goes out, and 2 stays in 4 bits. With v that becomes 770, which gives byte 2 and leaves
        // 3 for the last letter to complete.
        bits |= (unsigned) value << numBits;
        numBits += 6;

        if (numBits < 8)
            continue;

        *target++ = (juce::uint8) bits;
        bits >>= 8;
        numBits -= 8;

        if (target == end)
            return data;
    }

    *target = (juce::uint8) bits; // the text was cut off
    return data;
}

juce::Image getImageFromString (const juce::String& text)
{
    const auto data = getDataFromString (text);
    return decodePicture (data.getData(), data.getSize());
}

juce::Image getCachedImageFromString (const juce::String& text)
{
    // Hashing the text is far cheaper than decoding it, so a picture in the cache costs little.
    const auto key = getKey (text);
    auto image = juce::ImageCache::getFromHashCode (key);

    if (! image.isValid())
    {
        image = getImageFromString (text);
        juce::ImageCache::addImageToCache (image, key);
    }

    return image;
}
