#include "export/bundle/InfoPlist.h"

namespace
{
    juce::XmlElement* findKey (const juce::XmlElement& plist, const juce::String& key)
    {
        if (const auto* dict = plist.getChildByName ("dict"))
            for (auto* element : dict->getChildWithTagNameIterator ("key"))
                if (element->getAllSubText() == key)
                    return element;

        return nullptr;
    }
}

juce::String getPlistStringValue (const juce::XmlElement& plist, const juce::String& key)
{
    const auto* element = findKey (plist, key);
    const auto* value = element != nullptr ? element->getNextElement() : nullptr;
    return value != nullptr ? value->getAllSubText() : juce::String();
}

void setPlistStringValue (juce::XmlElement& plist, const juce::String& key, const juce::String& value)
{
    auto* dict = plist.getChildByName ("dict");

    if (dict == nullptr)
        return;

    const auto* element = findKey (plist, key);
    auto* valueElement = element != nullptr ? element->getNextElement() : nullptr;

    if (element == nullptr)
        dict->createNewChildElement ("key")->addTextElement (key);

    if (valueElement == nullptr)
        valueElement = dict->createNewChildElement ("string");

    valueElement->setTagName ("string");
    valueElement->deleteAllChildElements();
    valueElement->addTextElement (value);
}

juce::String makeBundleIdentifierComponent (const juce::String& text, const juce::String& fallback)
{
    const auto source = text.trim().isEmpty() ? fallback : text.trim();
    juce::String result;

    for (const auto character : source)
    {
        if (character < 128 && juce::CharacterFunctions::isLetterOrDigit (character))
            result << juce::String::charToString (character);
        else if (result.isNotEmpty() && ! result.endsWithChar ('-'))
            result << '-';
    }

    result = result.trimCharactersAtEnd ("-");

    if (result.isEmpty())
        return fallback;

    return juce::CharacterFunctions::isDigit (result[0]) ? "X" + result : result;
}
