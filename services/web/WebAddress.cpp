/*
 * Turns typed addresses into http or https links, classifies addresses by their beginning, and
 * hands links to the browser through a replaceable function.
 */
#include "services/web/WebAddress.h"

juce::URL createWebLink (const juce::String& address)
{
    const auto typed = address.trim();
    const auto full = isWebAddress (typed) ? typed : "http://" + typed;

    juce::String safe;

    for (const auto* byte = full.toRawUTF8(); *byte != 0; ++byte)
    {
        // Quotes, spaces, "$" and backslashes are among what gets encoded; "é" becomes "%C3%A9",
        // one escape for each UTF-8 byte.
        if (juce::CharacterFunctions::isLetterOrDigit (*byte) || std::strchr ("-._~:/?#[]@&+,;=%", *byte) != nullptr)
            safe << juce::String::charToString ((juce::juce_wchar) *byte);
        else
            safe << "%" << juce::String::toHexString ((int) (juce::uint8) *byte).paddedLeft ('0', 2).toUpperCase();
    }

    return juce::URL::createWithoutParsing (safe); // parsing would decode it
}

bool isWebAddress (const juce::String& address)
{
    return address.startsWithIgnoreCase ("http://") || address.startsWithIgnoreCase ("https://");
}

bool isPrivateAddress (const juce::String& address)
{
    const juce::String local ("http://127.0.0.1:");
    const auto port = address.substring (local.length()).initialSectionContainingOnly ("0123456789");
    const auto rest = address.substring (local.length() + port.length());

    return address.startsWithIgnoreCase ("https://")
           || (address.startsWithIgnoreCase (local) && port.isNotEmpty() && (rest.isEmpty() || rest.startsWithChar ('/')));
}

std::function<void (const juce::URL&)> webBrowser = [] (const juce::URL& link) { link.launchInDefaultBrowser(); };

void openWebAddress (const juce::String& address)    { webBrowser (createWebLink (address)); }
