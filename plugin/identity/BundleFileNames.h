#pragma once

/** What the export writes into a bundle's Contents/Resources, and the plug-in reads there. */
namespace BundleFileNames
{
    inline constexpr auto metadata        = "ExportMetadata.json";
    inline constexpr auto pluginState     = "PluginState.xml";
    inline constexpr auto guiState        = "GUIState.xml";
    inline constexpr auto instrumentState = "InstrumentState.xml";
}
