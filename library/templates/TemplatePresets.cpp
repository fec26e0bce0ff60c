#include "library/templates/TemplatePresets.h"

#include "library/presets/PresetTrees.h"
#include "library/templates/PresetList.h"

void setProfessionalProjectPluginType (juce::ValueTree& project, bool isEffect)
{
    for (auto node : { project, project.getChildWithName (IDs::GUI) })
    {
        if (! node.isValid())
            continue;

        node.setProperty (IDs::defaultPluginType, isEffect ? "FX" : "Instrument", nullptr);
        node.setProperty (IDs::pluginType, isEffect ? "fx" : "instrument", nullptr);
    }
}

void applyTemplatePresetDefaults (juce::ValueTree& project, const juce::String& templateName)
{
    for (const auto& child : project.getChildWithName (IDs::INSTRUMENT))
        if (isPresetState (child))
            return;

    if (templateName.containsIgnoreCase ("EQ"))
        applyProfessionalEQPresetDefaults (project);
    else if (templateName.containsIgnoreCase ("Synth") || templateName == "Default")
        applyProfessionalSynthPresetDefaults (project);
    else if (templateName.containsIgnoreCase ("FX"))
        setProfessionalProjectPluginType (project, true);
}
