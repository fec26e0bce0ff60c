#include "controls/rows/CatalogueRows.h"

#include "model/instrument/Catalogue.h"
#include "model/instrument/SynthSwitch.h"
#include "services/RUndoManager.h"

namespace
{
    RowKind getKind (int index, const std::optional<juce::String>& text, RowKind (*sliderKind) (SliderScale))
    {
        const auto entry = (size_t) index;

        if (lTypes[entry] == toggleParameter)
            return Rows::toggle (text.value_or (""));

        if (lTypes[entry] == choiceParameter)
            return Rows::choice (lChoices[entry], (int) toStoredValue (index, 0.0f));

        SliderScale scale (lParamRanges[entry], text.value_or (""));

        if (! text.has_value())
            scale.valueToText = linkValueToTextFunctions[entry];

        return sliderKind (scale);
    }

    RowKind fromCatalogue (const std::optional<juce::String>& text, RowKind (*sliderKind) (SliderScale))
    {
        return [=] (const PropertyRow::Target& target)
        {
            const auto index = findParameterIndex (target.property);
            jassert (index >= 0); // the table names something that is no parameter

            const auto entry = juce::jmax (index, 0);
            return createRow (target.node, { target.label, target.property, getKind (entry, text, sliderKind),
                                             lParamDefaults[(size_t) entry] });
        };
    }
}

RowKind Rows::parameter()                            { return fromCatalogue (std::nullopt, slider); }
RowKind Rows::parameter (const juce::String& text)   { return fromCatalogue (text, slider); }
RowKind Rows::parameterBar()                         { return fromCatalogue (juce::String(), bar); }

RowKind Rows::synthSwitch (const juce::String& buttonText)
{
    return [buttonText] (const PropertyRow::Target& target)
    {
        auto row = parameter (buttonText) (target);
        row->writer = [preset = target.node] (const juce::var& isOn) { switchSynthesiser (preset, isOn, RUndoManager::get()); };
        return row;
    };
}
