#pragma once

#include "export/ExportJob.h"

class Replacements;

/** Copies a plug-in, a folder or a single file, to where hosts look for it, and replaces one of the same name there only
    once the copy is complete. errorText also tells what went wrong on the way to a success. */
bool installBundleToDawFolder (const ExportJob&, const juce::File& source, const juce::String& itemName,
                               Replacements&, juce::File& installed, juce::String& errorText);

/** The same for what the export has put into its folder. */
void installExportedPlugins (const ExportJob&, Replacements&);

/** Without them macOS may call a copied plug-in damaged. True on other systems; output says why not. */
bool stripMacExtendedAttributes (const ExportJob&, const juce::File& bundle, juce::String& output);

/** macOS loads signed code only. True on other systems; output says why not. */
bool adHocSignBundle (const ExportJob&, const juce::File& bundle, juce::String& output);

/** Adds the message as a line of its own. */
void appendInstallMessage (juce::String& log, const juce::String& message);
