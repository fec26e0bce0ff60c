#include "export/ProjectPluginType.h"

#include "model/IDs.h"

namespace
{
    bool propertyDescribesFXPlugin (const juce::var& value)
    {
        return juce::StringArray ("fx", "effect", "effects", "fxplugin", "fx plugin").contains (value.toString().trim(), true);
    }

    bool hasSamples (const juce::ValueTree& node)
    {
        return node.hasType (IDs::SAMPLE) || std::any_of (node.begin(), node.end(), hasSamples);
    }
}

PluginType findPluginType (const juce::ValueTree& project)
{
    const auto gui = project.getChildWithName (IDs::GUI), instrument = project.getChildWithName (IDs::INSTRUMENT);
    const auto preset = instrument.getChildWithName (IDs::PRESET);
    const auto name = instrument[IDs::instrumentName].toString();

    const auto isEffect = propertyDescribesFXPlugin (project[IDs::pluginType])
                       || propertyDescribesFXPlugin (project[IDs::defaultPluginType])
                       || propertyDescribesFXPlugin (gui.getProperty (IDs::pluginType, gui[IDs::defaultPluginType]))
                       || name.containsIgnoreCase ("EQ")
                       || name.containsIgnoreCase ("FX")
                       || (preset[IDs::visualEQEnabled] && ! preset[IDs::synthEnabled] && ! hasSamples (instrument));

    return isEffect ? PluginType::effect : PluginType::instrument;
}
