#include "services/XmlText.h"

#include "services/FileReplacement.h"

namespace
{
    constexpr int deepestNesting = 1000; // the parser calls itself for each level, until the stack ends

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

        while (place != nullptr)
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
}

std::unique_ptr<juce::XmlElement> parseXml (const juce::String& text)
{
    return isSafe (text.toRawUTF8()) ? juce::parseXML (text) : nullptr;
}

bool writeXml (const juce::XmlElement& xml, juce::OutputStream& stream)
{
    // the framework's writer drops the stream's results, so the text is made first and handed over in one checked write
    juce::MemoryOutputStream text;
    xml.writeTo (text);
    return stream.write (text.getData(), text.getDataSize());
}

bool saveXml (const juce::XmlElement& xml, const juce::File& file)
{
    return replaceFile (file, [&xml] (auto& stream) { return writeXml (xml, stream); });
}
