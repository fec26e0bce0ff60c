#pragma once

/** Turns any name into one that can stand as an element or attribute name in our files and be read back.
    Characters that XML forbids become "_", those outside ASCII "_" and their hex code: the XML reader refuses them.
    Names that are fine already stay as they are; an empty name stays empty.
*/
juce::String removeInValidXMLCharacters (const juce::String& name);

/** The name under which a picture is stored in a project: its file name without extension, made safe; never empty. */
juce::String getStoredImageName (const juce::String& fileNameWithoutExtension);

/** True for names that our files can hold as they are. */
bool isStorableXmlName (const juce::String& name);
