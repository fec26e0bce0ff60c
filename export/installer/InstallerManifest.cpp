#include "export/installer/InstallerManifest.h"

#include "export/ExportDestination.h"
#include "export/ProductNames.h"
#include "export/TextFiles.h"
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
                         { "bundleIdentifier", createProductIdentifier (productName, manufacturer) },
                         { installerNameKey, createInstallerName (productName, manufacturer) + "-" + productVersion },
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
    return getExportFileName (productName.trim().isEmpty() ? "VantrelPlugin" : productName);
}

juce::String getSourcePath (const juce::File& file, const juce::File& manifestFolder)
{
    return file.getRelativePathFrom (manifestFolder).replaceCharacter ('\\', '/');
}

juce::String getWindowsDataDestination (const juce::String& productName, const juce::String& manufacturer)
{
    return "{userappdata}\\" + FileUtil::safePathPart (manufacturer) + "\\" + FileUtil::safePathPart (productName);
}
