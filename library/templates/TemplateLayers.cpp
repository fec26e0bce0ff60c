#include "library/templates/TemplateLayers.h"

#include "model/IDs.h"

namespace
{
    enum class Group { browsers, browserControls, controls, displays, pictures, panels };

    bool isTemplateBrowserControl (const juce::ValueTree& node)
    {
        static const juce::StringArray links { "togglePresetBrowser", "toggleExpansionBrowser", "presetBrowserToggle",
                                               "expansionBrowserToggle", "Preset Select", "expansionSelect" },
                                       captions { "PRESETS", "EXPANSIONS" };

        return links.contains (node[IDs::linkID].toString(), true)
            || captions.contains (node.getProperty (IDs::text, node[IDs::name]).toString(), true);
    }

    bool isTemplatePanelNode (const juce::ValueTree& node)
    {
        return node.hasType (IDs::Panel) || node.hasType (IDs::PanelContainer) || node.hasType (IDs::TABBEDCONTAINER);
    }

    Group getGroup (const juce::ValueTree& node)
    {
        if (node.hasType (IDs::ASSETBROWSER))                                return Group::browsers;
        if (isTemplateBrowserControl (node))                                 return Group::browserControls;
        if (node.hasType (IDs::VisualEQ) || node.hasType (IDs::ANALYZER))    return Group::displays;
        if (isTemplatePanelNode (node))                                      return Group::panels;
        if (node.hasType (IDs::STATICIMAGE))                                 return Group::pictures;

        return Group::controls;
    }

    juce::String getLayerName (const juce::ValueTree& node)
    {
        const auto linkID = node[IDs::linkID].toString(), text = node[IDs::text].toString().replaceCharacter ('\n', ' ');

        if (node.hasType (IDs::ASSETBROWSER))
            return node[IDs::browserMode].toString().equalsIgnoreCase ("preset") ? "Preset Browser" : "Expansion Browser";

        if (isTemplateBrowserControl (node))
            return linkID.containsIgnoreCase ("expansion") ? "Expansion Browser Control" : "Preset Browser Control";

        if (node.hasType (IDs::METER) || node.hasType (IDs::VUMETER) || node.hasType (IDs::MIDIMETER))
            return "Meter";

        if (node.hasType (IDs::VisualEQ))    return "Visual EQ";
        if (node.hasType (IDs::KNOB))        return "Knob - " + linkID;
        if (node.hasType (IDs::FADER))       return "Fader - " + linkID;
        if (node.hasType (IDs::BUTTON))      return "Button - " + (node.hasProperty (IDs::linkID) ? linkID : text);
        if (node.hasType (IDs::DROPDOWN))    return "Dropdown - " + linkID;
        if (node.hasType (IDs::LABEL))       return "Label - " + text;
        if (isTemplatePanelNode (node))      return "Panel - " + node.getProperty (IDs::title, node[IDs::panelId]).toString();

        return node.getType().toString();
    }

    juce::String trimLayerName (const juce::String& name)
    {
        const auto trimmed = name.trim();

        if (trimmed.length() > 42)
            return trimmed.substring (0, 39) + "...";

        return trimmed.isEmpty() ? "Asset" : trimmed;
    }
}

void assignProfessionalTemplateAssetLayers (juce::ValueTree& gui)
{
    if (! gui.isValid())
        return;

    auto layers = gui.getOrCreateChildWithName (IDs::LAYERS, nullptr);
    layers.removeAllChildren (nullptr);

    std::multimap<Group, juce::ValueTree> frontToBack; // keeps the order within a group

    for (int i = gui.getNumChildren(); --i >= 0;)
        if (const auto child = gui.getChild (i); ! child.hasType (IDs::LAYERS) && ! child.hasType (IDs::IMAGES))
            frontToBack.emplace (getGroup (child), child);

    for (auto& [group, control] : frontToBack)
    {
        const auto position = layers.getNumChildren();
        const auto id = "template_layer_" + juce::String ((int) control.getProperty (IDs::compIndex, position + 1));

        layers.appendChild ({ IDs::LAYER, { { IDs::layerName, trimLayerName (getLayerName (control)) }, { IDs::layerIndex, position },
                                            { IDs::layerVisible, true }, { IDs::layerLocked, false }, { IDs::opacity, 1.0 },
                                            { IDs::layerID, id } } }, nullptr);
        control.setProperty (IDs::layerID, id, nullptr);
    }

    gui.setProperty (IDs::activeLayerIndex, layers.getNumChildren() > 1 ? 1 : 0, nullptr);
}
