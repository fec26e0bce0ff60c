#include "export/TextFiles.h"

#include "services/FileReplacement.h"

bool writeTextFile (const juce::File& file, const juce::String& text)
{
    return replaceFile (file, [&] (auto& stream)
    {
        return stream.writeText (text.removeCharacters ("\r"), false, false, "\r\n");
    });
}

juce::String escapeJsonString (const juce::String& text)
{
    juce::String result;

    for (auto rest = text.getCharPointer(); ! rest.isEmpty();)
    {
        switch (const auto character = rest.getAndAdvance())
        {
            case '"':   result << "\\\""; break;
            case '\\':  result << "\\\\"; break;
            case '\b':  result << "\\b"; break;
            case '\t':  result << "\\t"; break;
            case '\n':  result << "\\n"; break;
            case '\f':  result << "\\f"; break;
            case '\r':  result << "\\r"; break;

            default:
                if (character >= ' ' && character != 127)
                    result << juce::String::charToString (character);
        }
    }

    return result;
}
