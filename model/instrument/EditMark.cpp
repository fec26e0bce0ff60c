#include "model/instrument/EditMark.h"

#include "services/FileFingerprint.h"

namespace
{
    constexpr std::string_view beforeOriginal = "edited from ", beforeSound = ", sound ";
    constexpr size_t fingerprintSize = 16, markSize = beforeOriginal.size() + beforeSound.size() + 2 * fingerprintSize;
    constexpr int headerSize = 8; // of a chunk: its name and its length

    struct Contents
    {
        std::string texts; // all but the sound
        juce::Range<juce::int64> sound;
    };

    /** Each length may claim anything. */
    Contents readChunks (juce::InputStream& stream)
    {
        constexpr int mostChunks = 1000;
        constexpr juce::int64 longestText = 1 << 16; // a chunk can hold pictures
        const auto end = stream.getTotalLength();
        Contents contents;
        char start[12] {};

        if (stream.read (start, 12) != 12 || std::memcmp (start, "RIFF", 4) != 0 || std::memcmp (start + 8, "WAVE", 4) != 0)
            return {};

        juce::int64 place = 12;

        for (int i = 0; i < mostChunks && place + headerSize <= end && stream.setPosition (place); ++i)
        {
            char header[headerSize] {};
            stream.read (header, headerSize);
            const juce::int64 length = juce::ByteOrder::littleEndianInt (header + 4);
            place += headerSize;

            if (std::memcmp (header, "data", 4) == 0)
            {
                contents.sound = { place, juce::jmin (end, place + length) };
            }
            else
            {
                juce::MemoryBlock text;
                stream.readIntoMemoryBlock (text, (ssize_t) juce::jmin (length, longestText));
                contents.texts.append (text.begin(), text.getSize());
            }

            place += length + (length & 1);
        }

        return contents;
    }

    bool isFingerprint (std::string_view text)
    {
        return text.size() == fingerprintSize && text.find_first_not_of ("0123456789abcdef") == text.npos;
    }
}

bool EditMark::write (juce::OutputStream& wavFile, const juce::String& original, const juce::String& sound)
{
    const auto mark = std::string (beforeOriginal) + original.toStdString() + std::string (beforeSound) + sound.toStdString();
    jassert (mark.size() == markSize);
    constexpr int textSize = (int) markSize + 2; // it ends with a zero, and chunks are of even length
    constexpr int listSize = 4 + headerSize + textSize;
    static_assert (textSize % 2 == 0);

    const auto end = wavFile.getPosition();

    if (end + headerSize + listSize > std::numeric_limits<juce::uint32>::max())
        return true; // such a long one has its length elsewhere

    return wavFile.write ("LIST", 4) && wavFile.writeInt (listSize) && wavFile.write ("INFOICMT", 8) && wavFile.writeInt (textSize)
            && wavFile.write (mark.data(), mark.size()) && wavFile.writeRepeatedByte (0, 2)
            && wavFile.setPosition (4) && wavFile.writeInt ((int) (end + listSize)) && wavFile.setPosition (end + headerSize + listSize);
}

juce::String EditMark::readOriginal (juce::InputStream& file, const std::function<bool()>& shouldStop)
{
    const auto contents = readChunks (file);
    const std::string_view texts (contents.texts);
    juce::String sound;

    for (auto place = texts.find (beforeOriginal); place != texts.npos; place = texts.find (beforeOriginal, place + 1))
    {
        const auto mark = texts.substr (place, markSize);
        const auto original = mark.substr (beforeOriginal.size(), fingerprintSize);
        const auto marked = mark.substr (juce::jmin (mark.size(), markSize - fingerprintSize));

        if (! isFingerprint (original) || ! isFingerprint (marked)
             || mark.substr (beforeOriginal.size() + fingerprintSize, beforeSound.size()) != beforeSound)
            continue;

        if (sound.isEmpty())
        {
            juce::SubregionStream data (&file, contents.sound.getStart(), contents.sound.getLength(), false);
            sound = getFingerprint (data, shouldStop);

            if (sound.isEmpty())
                return {};
        }

        if (sound == juce::String (marked.data(), marked.size()))
            return { original.data(), original.size() };
    }

    return {};
}
