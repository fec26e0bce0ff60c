#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

/** What makes a copy of the prebuilt plug-in a plug-in of its own. Hosts find a plug-in by what is in here, so the
    plug-in and the export, which writes it into the bundle's files, both get it from readPluginIdentity. */
struct PluginIdentity
{
    std::string name, vendor; // UTF-8 without blanks at the ends, short enough for a host

    /** The halves of the class ids that differ between plug-ins. */
    std::array<std::uint32_t, 2> idWords;

    /** As 32 hexadecimal digits. */
    std::string getProcessorId() const;
    std::string getControllerId() const;
};

/** From the text of a bundle's ExportMetadata.json; an empty or damaged one gives the prebuilt plug-in itself. */
PluginIdentity readPluginIdentity (std::string_view metadata);

/** One text of ExportMetadata.json in full, with its escapes decoded; empty when there is none. */
std::string readMetadataValue (std::string_view metadata, std::string_view key);
