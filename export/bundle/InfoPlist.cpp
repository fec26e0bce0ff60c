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
