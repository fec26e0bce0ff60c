#pragma once

/** What the export wrote into the bundle that this code runs in. Read anew by every call; any thread but the audio thread. */

/** The folder of those files; one that doesn't exist when there is none. */
juce::File getBundleResourceDirectory();

/** As the maker of the plug-in typed them. */
juce::String getExportPluginName();
juce::String getExportCompanyName();

/** Where the user's own presets for the plug-in of these names are. */
juce::File getExportPresetRootFolder();

/** Where this user's packs for the plug-in are; may not exist. */
juce::File getPluginExpansionsFolder();
