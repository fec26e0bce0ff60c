#pragma once

#include "export/ExportDestination.h"

/** How one step towards the installers went. */
struct InstallerOutcome
{
    bool succeeded = false;
    juce::String summary; // for the user
    juce::File manifest {};
};

/** Writes manifest, licence agreement and notes for customers beside the plug-ins in the output folder. An agreement that the
    user has edited there stays. */
InstallerOutcome writeInstallerFiles (const ExportJob&, Replacements&);

/** Linux has no installer: only notes, and the agreement if the project has one. */
InstallerOutcome writeLinuxInstallNotes (const ExportJob&, Replacements&);

/** What a customer on Linux does with the plug-in in the output folder, and what it needs there. */
juce::String getLinuxInstallAdvice (const ExportJob&);

juce::File getInstallNotesFile (const ExportContext&);

/** What the installer builder script is told. */
juce::File getInstallerManifestFile (const ExportContext&);
