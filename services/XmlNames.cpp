/*
 * Converts names to ASCII-only XML names and tests whether a name is one already. The conversion
 * can't be undone: "a b" and "a_b" both give "a_b".
 */
#include "services/XmlNames.h"

juce::String removeInValidXMLCharacters (const juce::String& name)
{
    juce::String result;

    // The whole candidate is tested, not the character alone, because a digit may stand inside a
    // name but not begin it: "2é" gives "_" and then "_e9".
    for (auto text = name.getCharPointer(); ! text.isEmpty(); ++text)
    {
        const auto character = *text;
        const auto candidate = result + juce::String::charToString (character);

        if (! juce::XmlElement::isValidXmlName (candidate))
            result << "_";
        else if (character < 128)
            result = candidate;
        else
            result << "_" << juce::String::toHexString ((int) character);
    }

    return result;
}

juce::String getStoredImageName (const juce::String& fileNameWithoutExtension)
{
    const auto name = removeInValidXMLCharacters (fileNameWithoutExtension);
    return name.isEmpty() ? "image" : name;
}

bool isStorableXmlName (const juce::String& name)
{
    // Both tests are needed, since XML itself allows letters beyond ASCII. An empty name fails the
    // second.
    return juce::CharPointer_ASCII::isValidString (name.toRawUTF8(), (int) name.getNumBytesAsUTF8())
        && juce::XmlElement::isValidXmlName (name);
}
