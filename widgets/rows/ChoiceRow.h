#pragma once

#include "widgets/rows/PropertyRow.h"

/** A list of texts, each with the value that it stores. A stored value that is none of them selects nothing. */
class ChoiceRow : public PropertyRow
{
public:
    ChoiceRow (const Target&, const juce::StringArray& texts, juce::Array<juce::var> storedValues);

    /** Item i has the id i + 1. */
    juce::ComboBox& getComboBox() noexcept    { return box; }

    /** What to show of a value that is none of them; otherwise nothing. */
    std::function<juce::String (const juce::var& stored)> nameOther;

    void refresh() override;

private:
    const juce::Array<juce::var> values;
    juce::ComboBox box;
};
