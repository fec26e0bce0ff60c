#pragma once

#include "widgets/rows/PropertyRow.h"
#include "widgets/rows/SliderScale.h"

/** A section of a panel is a table:

        const RowTable layerRows { { "Layer Name", IDs::layerName, Rows::text (30) },
                                   { "Key Range",  IDs::keyStart,  Rows::range (IDs::keyEnd, { 0, 127, 1 }) },
                                   { "Layer Pan",  IDs::layerPan,  Rows::slider ({ -100, 100, 1 }) },
                                   { "One Shot",   IDs::oneShot,   Rows::toggle ("On") } };

        panel.addSection ("LAYER", createRows (layer, layerRows));

    Rows of the instrument's parameters: controls/rows/CatalogueRows.h. A kind of your own is a function like these. */
using RowKind = std::function<std::unique_ptr<PropertyRow> (const PropertyRow::Target&)>;

struct RowSpec
{
    juce::String label;
    juce::Identifier property;
    RowKind kind;
    juce::var valueWhenAbsent {};
};

using RowTable = std::vector<RowSpec>;

/** One after the other. */
RowTable operator+ (RowTable first, const RowTable& second);

namespace Rows
{
    /** Makes a Row (target, arguments...). */
    template <typename Row, typename... Arguments>
    RowKind kindOf (Arguments... arguments)
    {
        return [=] (const PropertyRow::Target& target) { return std::make_unique<Row> (target, arguments...); };
    }

    RowKind slider (SliderScale);
    RowKind bar (SliderScale);

    /** Two thumbs: the row's property is the lower end. */
    RowKind range (const juce::Identifier& upperEnd, SliderScale);

    RowKind toggle (const juce::String& buttonText = {});

    /** Stores the position of the text, counted from firstValue. */
    RowKind choice (const juce::StringArray& texts, int firstValue = 0);
    RowKind choice (const juce::StringArray& texts, const juce::Array<juce::var>& values);

    /** Stores the text itself. */
    RowKind textChoice (const juce::StringArray& texts);

    RowKind text (int maxCharacters);
    RowKind multiLineText (int maxCharacters);

    /** Typed, and stored as an integer. What is no number, or lies outside, changes nothing. */
    RowKind integer (int minimum, int maximum);
}

std::unique_ptr<PropertyRow> createRow (const juce::ValueTree& node, const RowSpec&);

/** For juce::PropertyPanel::addSection, which takes them over. onPress gets the property of the row that is pressed. */
juce::Array<juce::PropertyComponent*> createRows (const juce::ValueTree& node, const RowTable&,
                                                  const std::function<void (const juce::Identifier&)>& onPress = {});
