#pragma once

/*  The pictures of the project templates. Only the application calls these, so the plug-in doesn't carry them. */

/** Made when it is missing. */
juce::File getProfessionalTemplateAssetsDirectory();

/** Puts the pictures into that folder. Files that are there already stay as they are; one that can't be written is passed over. */
void installTemplateAssets();

/** The same for the preview of a template. The style is "synth", "fx" or "eq". */
void installTemplateThumbnail (const juce::String& style, const juce::File& file);
