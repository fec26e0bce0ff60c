#pragma once

#include "export/ExportJob.h"

/** The file with a bundle's code in Contents/moduleFolder; no file when there is none. */
juce::File findBundleModule (const juce::File& bundle, const juce::String& moduleFolder);

/** Makes a copied VST3 bundle, prebuilt or compiled, the project's own plug-in: names its module like it, and writes the
    project into it. On false errorText says why. */
bool makeBundleTheProjects (const ExportJob&, const juce::File& bundle, juce::String& errorText);

inline constexpr auto windowsModuleFolder = "x86_64-win";
