#include "export/installer/InstallerManifest.h"

#include "export/ExportDestination.h"
#include "export/TextFiles.h"
#include "export/bundle/BundleResources.h"
#include "plugin/identity/PluginIdentity.h"
#include "services/FileUtil.h"
#include "services/web/MarketplaceAddresses.h"

static juce::String joinMembers (const InstallerManifest::Members& members, const juce::String& indent)
{
    juce::StringArray lines;

    for (const auto& [key, value] : members)
        lines.add (indent + "\"" + key + "\": \"" + escapeJsonString (value) + "\"");

    return lines.joinIntoString (",\n");
}

juce::String InstallerManifest::toJson() const
{
    const Members head { { "schema", "vantrel-installer-manifest" },
                         { "schemaVersion", "1.0.0" },
                         { "kind", "exported-plugin" },
                         { "productName", productName },
                         { "productVersion", productVersion },
                         { "bundleIdentifier", bundleIdentifier },
                         { "manufacturer", manufacturer },
                         { "website", MarketplaceAddresses::webSite },
                         { "eula", eula },
                         { "readme", readme },
                         { "windowsDefaultDir", windowsDefaultDir } };
    juce::StringArray entries;

    for (const auto& payload : payloads)
        entries.add ("    {\n" + joinMembers (payload, "      ") + "\n    }");

    return "{\n" + joinMembers (head, "  ") + ",\n  \"payloads\": [\n" + entries.joinIntoString (",\n") + "\n  ]\n}\n";
}

juce::String getInstallerBaseName (const juce::String& productName)
{
    const auto name = juce::File::createLegalFileName (productName.trim());
    return name.isEmpty() ? "VantrelPlugin" : getExportFileName (name);
}

juce::String getInstallerName (const juce::String& productName)
{
    juce::String name;

    for (const auto character : productName.trim())
    {
        const auto isKept = character == '-' || character == '.'
                         || (character < 128 && juce::CharacterFunctions::isLetterOrDigit (character));
        name += isKept ? character : (juce::juce_wchar) '_';
    }

    name = name.trimCharactersAtStart ("._").trimCharactersAtEnd ("._");
    return name.isEmpty() ? "Installer" : name;
}

juce::String getIdentifierSuffix (const juce::String& productName, const juce::String& manufacturer)
{
    if (const auto both = productName + manufacturer; both.getNumBytesAsUTF8() == (size_t) both.length())
        return {};

    ExportContext product;
    product.pluginName = productName;
    product.companyName = manufacturer;
    const auto words = readPluginIdentity (createExportMetadata (product).toStdString()).idWords;
    return juce::String::formatted ("-%08x%08x", words[0], words[1]);
}

juce::String getSourcePath (const juce::File& file, const juce::File& manifestFolder)
{
    return file.getRelativePathFrom (manifestFolder).replaceCharacter ('\\', '/');
}

juce::String getWindowsDataDestination (const juce::String& productName, const juce::String& manufacturer)
{
    return "{userappdata}\\" + FileUtil::safePathPart (manufacturer) + "\\" + FileUtil::safePathPart (productName);
}
