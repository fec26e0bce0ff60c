#include "services/WebAddress.h"

juce::URL createWebLink (const juce::String& address)
{
    const auto typed = address.trim();
    const auto isComplete = typed.startsWithIgnoreCase ("http://") || typed.startsWithIgnoreCase ("https://");
    const auto full = isComplete ? typed : "http://" + typed;

    juce::String safe;

    for (const auto* byte = full.toRawUTF8(); *byte != 0; ++byte)
    {
        // "%" passes, so that what is encoded already isn't encoded twice.
        if (juce::CharacterFunctions::isLetterOrDigit (*byte) || std::strchr ("-._~:/?#[]@&+,;=%", *byte) != nullptr)
            safe << juce::String::charToString ((juce::juce_wchar) *byte);
        else
            safe << "%" << juce::String::toHexString ((int) (juce::uint8) *byte).paddedLeft ('0', 2).toUpperCase();
    }

    return juce::URL::createWithoutParsing (safe); // parsing would decode it
}
