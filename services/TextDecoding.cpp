#include "services/TextDecoding.h"

#include "services/FileReading.h"

/** In bytes; 0 when this is no whole character. The text ends with a null. */
static int getCharacterLength (const unsigned char* place)
{
    const auto length = *place < 0x80 ? 1 : *place < 0xc2 ? 0 : *place < 0xe0 ? 2 : *place < 0xf0 ? 3 : *place < 0xf5 ? 4 : 0;

    for (int i = 1; i < length; ++i)
        if ((place[i] & 0xc0) != 0x80)
            return 0;

    return length;
}

juce::String decodeText (const void* data, size_t size)
{
    const auto text = juce::String::createStringFromData (data, (int) juce::jmin (size, (size_t) std::numeric_limits<int>::max()));
    const auto* place = reinterpret_cast<const unsigned char*> (text.toRawUTF8());
    const auto* copiedUpTo = place;
    juce::MemoryOutputStream mended;

    while (*place != 0)
    {
        if (const auto length = getCharacterLength (place); length > 0)
        {
            place += length;
            continue;
        }

        mended.write (copiedUpTo, (size_t) (place - copiedUpTo));
        mended.appendUTF8Char (juce::CharacterFunctions::getUnicodeCharFromWindows1252Codepage (*place));
        copiedUpTo = ++place;
    }

    if (mended.getDataSize() == 0)
        return text;

    mended.write (copiedUpTo, (size_t) (place - copiedUpTo));
    return mended.toUTF8();
}

/** No null and nothing but ASCII. */
static bool areEightPlain (const unsigned char* place)
{
    constexpr juce::uint64 ones = 0x0101010101010101, highestBits = 0x8080808080808080;
    const auto letters = juce::ByteOrder::littleEndianInt64 (place);
    return (((letters - ones) | letters) & highestBits) == 0;
}

/** UTF-8 from the first byte to the last. */
static bool isSound (const char* text, size_t size)
{
    const auto* place = reinterpret_cast<const unsigned char*> (text);
    const auto* end = place + size;

    while (place < end && *place != 0)
    {
        if (end - place >= 8 && areEightPlain (place)) // most of a large project: the text of its pictures
        {
            place += 8;
            continue;
        }

        const auto length = getCharacterLength (place);

        if (length == 0)
            return false;

        place += length;
    }

    return place == end && ! juce::CharPointer_UTF8::isByteOrderMark (text);
}

juce::String loadText (const juce::File& file)
{
    const auto stream = openFile (file);
    const auto size = stream != nullptr ? stream->getTotalLength() : 0;

    if (size <= 0 || size >= std::numeric_limits<int>::max())
        return {};

    // straight to where it stays: projects with pictures are so large that each copy takes a part of a second
    juce::String text;
    text.preallocateBytes ((size_t) size + 1);
    auto* letters = text.getCharPointer().getAddress();
    const auto numRead = (size_t) juce::jmax (0, stream->read (letters, (int) size));
    letters[numRead] = 0;

    return isSound (letters, numRead) ? text : decodeText (letters, numRead);
}
