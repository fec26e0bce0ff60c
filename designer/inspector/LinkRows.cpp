#include "designer/inspector/LinkRows.h"

#include "designer/canvas/GUIView.h"
#include "designer/inspector/InspectorRows.h"
#include "designer/inspector/rows/CategorizedChoicePropertyComponent.h"
#include "model/links/LinkName.h"
#include "widgets/rows/ChoiceRow.h"

namespace
{
    RowKind enabledIf (bool isEnabled, RowKind kind)
    {
        return Rows::with (std::move (kind), [isEnabled] (PropertyRow& row) { row.setEnabled (isEnabled); });
    }

    juce::ValueTree getCurrentPreset (const juce::ValueTree& control)
    {
        const auto instrument = control.getRoot().getChildWithName (IDs::INSTRUMENT);
        return instrument.getChild (instrument[IDs::selectedPresetIndex]);
    }
}

RowSpec getLinkChooserRow (GUIView& canvas, ParameterKind kind)
{
    return { "Control Link", IDs::linkID, Rows::with (Rows::kindOf<CategorizedChoicePropertyComponent> (kind), [&canvas] (PropertyRow& row)
    {
        row.writer = [&canvas, node = row.getNode()] (const juce::var& linkID)
        {
            canvas.setComponentLinkID (canvas.getGUIState().indexOf (node) + 1, linkID);
        };
    }) };
}

RowTable getSliderLinkRows (const juce::ValueTree& control, GUIView& canvas)
{
    const bool usesLayer = control[IDs::useLayerLinkID];

    auto chooser = getLinkChooserRow (canvas, continuousParameter);
    chooser.kind = enabledIf (! usesLayer, chooser.kind);

    RowTable rows { chooser, { "Link to Layer Control", IDs::useLayerLinkID, Rows::toggle() } };

    if (const auto layerLink = control.getChildWithName (IDs::LAYERLINKIDS).getChild (0); layerLink.isValid())
    {
        juce::StringArray texts;
        juce::Array<juce::var> values;
        generateLayerLinkOptions (texts, values, getCurrentPreset (control));

        rows.push_back ({ "Layer Control Link", IDs::linkID, enabledIf (usesLayer, Rows::of (layerLink, Rows::choice (texts, values))) });
    }

    return rows;
}

void generateLayerLinkOptions (juce::StringArray& texts, juce::Array<juce::var>& values, const juce::ValueTree& preset)
{
    if (! preset.isValid())
        return;

    texts.add ("No Link");
    values.add ("");
    int position = 0;

    for (const auto& layer : preset)
    {
        if (! layer.hasType (IDs::LAYER))
            continue;

        for (size_t setting = 1; setting < layerParamString.size(); ++setting) // a key range is no single value
        {
            texts.add (layer[IDs::layerName].toString() + ": " + layerParamString[setting]);
            values.add ("Layer " + juce::String (position) + " " + layerParamString[setting]);
        }

        ++position;
    }
}

RowSpec getToggleLinkRow()
{
    juce::StringArray texts { "None", "toggleExpansionBrowser", "togglePresetBrowser" };
    juce::Array<juce::var> values { "", texts[1], texts[2] };

    for (size_t i = 0; i < (size_t) numInstParams; ++i)
    {
        if (lTypes[i] == toggleParameter)
        {
            texts.add (linkIDs[i]);
            values.add (linkIDs[i]);
        }
    }

    return { "Control Link", IDs::linkID, Rows::with (Rows::choice (texts, values), [] (PropertyRow& row)
    {
        row.reader = [node = row.getNode()] // templates and connect mode store the parameter's other name
        {
            const auto index = findCatalogueIndex (node[IDs::linkID]);
            return index >= 0 ? juce::var (linkIDs[(size_t) index]) : node[IDs::linkID];
        };

        dynamic_cast<ChoiceRow&> (row).nameOther = getLinkName; // a module's switch
        row.refresh();
    }) };
}

RowTable getMeterRows()
{
    return { { "Meter Range (dB)", IDs::minReading, Rows::range (IDs::maxReading, { -96, 24, 1 }) },
             { "Meter Link",       IDs::linkID,     Rows::textChoice ({ linkIDs[Index::lOut], linkIDs[Index::rOut] }) } };
}
