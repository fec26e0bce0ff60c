#pragma once

#include <juce_data_structures/juce_data_structures.h>

/*  The six project templates that come with the application. They are no installed files: the program writes them into the user's
    folders. What can't be written is passed over. Message thread.
*/

enum class ProfessionalTemplateKind { synth, effect, equalizer };

/** A whole project around a template's interface: with the presets of its kind, and the controls showing the first. */
juce::ValueTree createProfessionalProjectTemplate (const juce::String& name, const juce::ValueTree& gui, ProfessionalTemplateKind);

/** Writes the templates that are missing, damaged or of an older version, with their pictures. An older one that the user has
    changed stays beside the new one as "NAME (earlier)". */
void ensureProfessionalTemplates();

/** The part of that which the start of the program can't do without: "Default" and the pictures. */
void ensureDefaultTemplate();

/** A copy of the project that, saved among the templates, is never lost to a built-in one. */
juce::ValueTree createUserTemplate (const juce::ValueTree& project);
