#include "widgets/rows/ChoiceRow.h"

/** A project file gives every number back as text, and 2.0 is the same choice as 2. */
static bool isSameChoice (const juce::var& value, const juce::var& stored)
{
    if (stored.isVoid())
        return false;

    if (value.isString())
        return value.toString() == stored.toString();

    return stored.toString().containsAnyOf ("0123456789") && juce::approximatelyEqual ((double) value, (double) stored);
}

ChoiceRow::ChoiceRow (const Target& target, const juce::StringArray& texts, juce::Array<juce::var> storedValues)
    : PropertyRow (target), values (std::move (storedValues))
{
    jassert (texts.size() == values.size());

    for (int i = 0; i < texts.size(); ++i)
        box.addItem (texts[i].isEmpty() ? " " : texts[i], i + 1); // the framework drops an item without text

    box.setTitle (target.label);
    box.onChange = [this]
    {
        const auto index = box.getSelectedId() - 1;

        if (juce::isPositiveAndBelow (index, values.size()) && ! isSameChoice (values[index], getStoredValue()))
            commit (values[index]);
    };

    addAndMakeVisible (box);
    ChoiceRow::refresh();
}

void ChoiceRow::refresh()
{
    const auto stored = getStoredValue();
    const auto* found = std::find_if (values.begin(), values.end(), [&] (auto& value) { return isSameChoice (value, stored); });

    box.setTextWhenNothingSelected (nameOther != nullptr ? nameOther (stored) : juce::String());
    box.setSelectedId (found != values.end() ? (int) (found - values.begin()) + 1 : 0, juce::dontSendNotification);
}
