#pragma once

#include <juce_data_structures/juce_data_structures.h>

/*  The interfaces of the templates, each a GUI node with that name. Their pictures are those of installTemplateAssets(). */

juce::ValueTree createProfessionalSynthTemplate (const juce::String& name);
juce::ValueTree createProfessionalFXTemplate (const juce::String& name);
juce::ValueTree createProfessionalEQTemplate (const juce::String& name);
juce::ValueTree createProfessionalAdvancedEQTemplate (const juce::String& name);
