#include "services/JsonText.h"

static bool isNestedTooDeeply (const juce::String& text)
{
    constexpr int maxDepth = 100;
    int depth = 0;
    char quote = 0;

    for (const auto* c = text.toRawUTF8(); *c != 0; ++c)
    {
        if (quote != 0)
        {
            if (*c == '\\' && c[1] != 0)
                ++c;
            else if (*c == quote)
                quote = 0;
        }
        else if (*c == '"' || *c == '\'') // the framework takes both
        {
            quote = *c;
        }
        else if (*c == ']' || *c == '}')
        {
            --depth;
        }
        else if ((*c == '[' || *c == '{') && ++depth > maxDepth)
        {
            return true;
        }
    }

    return false;
}

juce::var parseJson (const juce::String& text)    { return isNestedTooDeeply (text) ? juce::var() : juce::JSON::parse (text); }

juce::var createObject (juce::NamedValueSet members)
{
    const juce::DynamicObject::Ptr object = new juce::DynamicObject();
    object->getProperties() = std::move (members);
    return object.get();
}

juce::var getFirstMember (const juce::var& object, JsonKeys keys)
{
    for (const auto* key : keys)
        if (const auto& value = object[key]; ! value.isVoid())
            return value;

    return {};
}

juce::String getObjectString (const juce::var& object, JsonKeys keys)
{
    for (const auto* key : keys)
        if (const auto& value = object[key]; ! value.isObject() && ! value.isArray() && value.toString().isNotEmpty())
            return value.toString();

    return {};
}
