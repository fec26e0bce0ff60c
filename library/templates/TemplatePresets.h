#pragma once

#include <juce_data_structures/juce_data_structures.h>

/** The presets that new projects and the generated templates start with. Each function takes the project's root, writes
    without undo and does without the INSTRUMENT or GUI node if there is none. Message thread. */

/** Marks the project as an effect or an instrument. */
void setProfessionalProjectPluginType (juce::ValueTree& project, bool isEffect);

/** Five synthesiser presets in place of all presets. */
void applyProfessionalSynthPresetDefaults (juce::ValueTree& project);

/** Four effect chains in place of all presets. */
void applyProfessionalFXPresetDefaults (juce::ValueTree& project);

/** Turns the first four presets into Visual EQ settings; missing ones are added. */
void applyProfessionalEQPresetDefaults (juce::ValueTree& project);

/** What a template that was just loaded needs so that it sounds. The name decides, but presets that the template brings
    always stay as they are. */
void applyTemplatePresetDefaults (juce::ValueTree& project, const juce::String& templateName);

/** Sets every linked control below this GUI node to what the preset says. */
void syncTemplateComponentValuesFromPreset (juce::ValueTree node, juce::ValueTree preset);
