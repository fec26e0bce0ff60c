#include "services/XmlText.h"

#include "services/FileReplacement.h"

namespace
{
    constexpr int deepestNesting = 1000;      // the parser calls itself for each level, until the stack ends
    constexpr int mostEntities = 200'000;     // in one value; the parser copies all of it for each

    // Each of these returns the place behind what it skips, or null when that doesn't end as it should.

    const char* skipTo (const char* place, const char* end)
    {
        const auto* found = std::strstr (place, end);
        return found == nullptr ? nullptr : found + std::strlen (end);
    }

    const char* skipEntity (const char* place)
    {
        const auto length = std::strspn (++place, "#0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ");
        return length > 0 && place[length] == ';' ? place + length + 1 : nullptr;
    }

    const char* skipQuoted (const char* place)
    {
        const char stops[] { *place++, '<', '&', 0 };

        for (int numEntities = 0; place != nullptr && numEntities <= mostEntities; ++numEntities)
        {
            place += std::strcspn (place, stops);

            if (*place == stops[0])
                return place + 1;

            place = *place == '&' ? skipEntity (place) : nullptr;
        }

        return nullptr;
    }

    const char* skipTag (const char* place)
    {
        for (++place; place != nullptr;)
        {
            place += std::strcspn (place, "<>&\"'");

            if (*place == '>')
                return place + 1;

            place = *place == '"' || *place == '\'' ? skipQuoted (place) : nullptr;
        }

        return nullptr;
    }

    bool isSafe (const char* place)
    {
        int depth = 0;
        auto hasBegun = false;

        const auto begins = [&place] (const char* text) { return std::strncmp (place, text, std::strlen (text)) == 0; };

        while (place != nullptr && *place != 0 && depth <= deepestNesting)
        {
            if (*place == '&')
            {
                place = skipEntity (place);
            }
            else if (*place != '<')
            {
                place += std::strcspn (place, "<&");
            }
            else if (begins ("<!--"))
            {
                place = skipTo (place + 4, "-->");
            }
            else if (begins ("<?") && ! hasBegun)
            {
                place = skipTo (place + 2, "?>");
            }
            else if (begins ("<?") || begins ("<!"))
            {
                return false;
            }
            else if (begins ("</"))
            {
                place = skipTo (place, ">");
                --depth;
            }
            else
            {
                place = skipTag (place);
                hasBegun = true;
                depth += place != nullptr && place[-2] != '/' ? 1 : 0;
            }
        }

        return place != nullptr && depth <= deepestNesting;
    }

    /** The framework's writer looks at each letter on its own, which takes seconds where a project holds pictures. They are
        long texts without anything to escape: in their place a short word goes through the writer.
    */
    class LongTexts
    {
    public:
        void takeFrom (juce::XmlElement& element)
        {
            for (int i = 0; i < element.getNumAttributes(); ++i)
            {
                if (const auto text = element.getAttributeValue (i); isLongAndPlain (text))
                {
                    texts.push_back (text);
                    element.setAttribute (element.getAttributeName (i), word);
                }
            }

            for (auto* child : element.getChildIterator())
                takeFrom (*child);
        }

        /** Puts them back on the way into the stream. False when it didn't take everything. */
        bool write (std::string_view xml, juce::OutputStream& stream) const
        {
            for (const auto& text : texts)
            {
                const auto position = xml.find (word.toRawUTF8());

                if (! stream.write (xml.data(), position) || ! stream.write (text.toRawUTF8(), text.getNumBytesAsUTF8()))
                    return false;

                xml.remove_prefix (position + word.getNumBytesAsUTF8());
            }

            return stream.write (xml.data(), xml.size());
        }

    private:
        static bool isLongAndPlain (const juce::String& text)
        {
            constexpr size_t shortest = 10000;
            static const auto isPlain = []
            {
                std::array<bool, 256> letters {};

                for (const auto letter : std::string_view ("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789.+/="))
                    letters[(juce::uint8) letter] = true;

                return letters;
            }();

            const std::string_view letters (text.toRawUTF8());
            return letters.size() >= shortest
                   && std::all_of (letters.begin(), letters.end(),
                                   [] (char letter) { return isPlain[(juce::uint8) letter]; });
        }

        const juce::String word = juce::Uuid().toString(); // in no other text
        std::vector<juce::String> texts;
    };
}

std::unique_ptr<juce::XmlElement> parseXml (const juce::String& text)
{
    return isSafe (text.toRawUTF8()) ? juce::parseXML (text) : nullptr;
}

juce::String findTag (const juce::String& text, const juce::String& beginning)
{
    const auto* start = std::strstr (text.toRawUTF8(), beginning.toRawUTF8());
    const auto* end = start != nullptr ? skipTag (start) : nullptr;

    if (end == nullptr)
        return {};

    return juce::String::fromUTF8 (start, (int) (end - start) - (end[-2] == '/' ? 2 : 1)) + "/>";
}

bool writeXml (const juce::XmlElement& xml, juce::OutputStream& stream)
{
    auto shortened = xml;
    LongTexts longTexts;
    longTexts.takeFrom (shortened);

    // the framework's writer drops the stream's results, so the text is made first and handed over in checked writes
    juce::MemoryOutputStream text;
    shortened.writeTo (text);
    return longTexts.write ({ static_cast<const char*> (text.getData()), text.getDataSize() }, stream);
}

bool saveXml (const juce::XmlElement& xml, const juce::File& file)
{
    return replaceFile (file, [&xml] (auto& stream) { return writeXml (xml, stream); });
}
