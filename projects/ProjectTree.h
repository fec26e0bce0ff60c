#pragma once

enum class ProjectKind
{
    none,       // no project
    current,
    locked,     // the project inside an exported plug-in: not for editing
    old         // from before version 1.4.2
};

ProjectKind getProjectKind (const juce::ValueTree& root);

/** Puts another project into the live tree, without undo, and drops the undo history.

    The INSTRUMENT and GUI nodes stay the same objects: the engine, the effect rack and the designer hold on to them.
*/
void replaceProjectContent (juce::ValueTree live, const juce::ValueTree& loaded);

/** The same with a template: a whole project, or an interface alone. False, and nothing changes, for anything else. */
bool replaceWithTemplate (juce::ValueTree live, const juce::ValueTree& loadedTemplate);

/** Gives an instrument without presets one, with an empty layer. Without undo. */
void addDefaultPresetIfMissing (juce::ValueTree project);

/** True for our own generated templates that bring no presets. All others keep what they have. */
bool templateNeedsPresetDefaults (const juce::ValueTree& loadedTemplate);
