#include "export/ProductNames.h"

#include "export/ExportDestination.h"
#include "export/bundle/BundleResources.h"
#include "plugin/identity/PluginIdentity.h"

namespace
{
    constexpr int longestIdentifierPart = 40; // letters
    constexpr size_t longestInstallerName = 120; // bytes; the path of a setup script's files holds it twice, and Windows allows 260

    /** What the framework does with letters depends on the user's language: in Turkish, "I" has another small letter. */
    juce::juce_wchar toLowerCase (juce::juce_wchar character)
    {
        return character >= 'A' && character <= 'Z' ? character + ('a' - 'A') : character;
    }

    juce::String toLowerCase (const juce::String& text)
    {
        juce::String result;

        for (const auto character : text)
            result += toLowerCase (character);

        return result;
    }

    /** 16 digits. */
    juce::String getFingerprint (const juce::String& productName, const juce::String& companyName)
    {
        ExportContext product;
        product.pluginName = toLowerCase (getExportFileName (productName)); // on most disks, "Echo.vst3" replaces "ECHO.vst3"
        product.companyName = toLowerCase (getExportFileName (companyName));
        const auto words = readPluginIdentity (createExportMetadata (product).toStdString()).idWords;
        return juce::String::formatted ("%08x%08x", words[0], words[1]);
    }

    juce::String createIdentifierPart (const juce::String& text)
    {
        juce::String part;

        for (const auto character : toLowerCase (text))
        {
            if ((character >= 'a' && character <= 'z') || (character >= '0' && character <= '9'))
                part += character;
            else if (part.isNotEmpty() && ! part.endsWithChar ('-'))
                part += '-';
        }

        part = part.substring (0, longestIdentifierPart).trimCharactersAtEnd ("-");
        return part.isEmpty() ? "vantrel" : part;
    }

    /** An underscore stands for a blank. Marks that turn the direction of writing could make a program look like a text. */
    bool isUsable (juce::juce_wchar character)
    {
        const auto isBetween = [character] (juce::juce_wchar first, juce::juce_wchar last) { return character >= first && character <= last; };

        return ! isBetween (0, 0x1f) && ! isBetween (0x7f, 0xa0) && ! isBetween (0x200e, 0x200f) && ! isBetween (0x2028, 0x202e)
            && ! isBetween (0x2066, 0x2069) && character != 0x3000 && character != 0xfeff
            && ! juce::String ("_{}").containsChar (character);
    }
}

juce::String createProductIdentifier (const juce::String& productName, const juce::String& companyName)
{
    return "com." + createIdentifierPart (companyName) + "." + createIdentifierPart (productName)
         + "-" + getFingerprint (productName, companyName);
}

juce::String createInstallerName (const juce::String& productName, const juce::String& companyName)
{
    juce::String name;
    auto isWhole = true;

    for (const auto character : getExportFileName (productName))
    {
        isWhole = isWhole && isUsable (character);
        name += character == ' ' || ! isUsable (character) ? (juce::juce_wchar) '_' : character;
    }

    while (name.getNumBytesAsUTF8() > longestInstallerName)
    {
        isWhole = false;
        name = name.dropLastCharacters (1);
    }

    return isWhole ? name : name + "-" + getFingerprint (productName, companyName).substring (0, 8);
}
