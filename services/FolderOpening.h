#pragma once

/** Shows what is in the folder in the system's file browser; nothing happens for what is no folder. */
void openFolderInFileBrowser (const juce::File& folder);
