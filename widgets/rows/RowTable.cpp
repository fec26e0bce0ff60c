#include "widgets/rows/RowTable.h"

#include "widgets/rows/ChoiceRow.h"
#include "widgets/rows/SliderRows.h"
#include "widgets/rows/ToggleRow.h"
#include "widgets/rows/TypedNumber.h"
#include "widgets/rows/ValidatedTextPropertyComponent.h"

namespace
{
    class IntegerRow final : public ValidatedTextPropertyComponent
    {
    public:
        IntegerRow (const Target& target, int lowest, int highest)
            : ValidatedTextPropertyComponent (target, juce::jmax (juce::String (lowest).length(), juce::String (highest).length())),
              minimum (lowest), maximum (highest)
        {
            setInterestedInFileDrag (false);
            refresh();
        }

        juce::String getText() const override
        {
            const auto stored = getStoredValue();
            return stored.toString().isEmpty() ? juce::String() : juce::String ((int) stored);
        }

        void setText (const juce::String& typed) override
        {
            const auto number = readTypedNumber (typed);

            if (number.has_value() && *number >= minimum && *number <= maximum)
                commit (juce::roundToInt (*number));
            else
                refresh();
        }

    private:
        const int minimum, maximum;
    };
}

RowKind Rows::slider (SliderScale scale)    { return kindOf<ThumbSliderPropertyComponent> (scale); }
RowKind Rows::bar (SliderScale scale)       { return kindOf<BlockSliderPropertyComponent> (scale); }

RowKind Rows::range (const juce::Identifier& upperEnd, SliderScale scale)
{
    return kindOf<juce::TwoValueSliderPropertyComponent> (upperEnd, scale);
}

RowKind Rows::toggle (const juce::String& buttonText)    { return kindOf<ToggleRow> (buttonText); }

RowKind Rows::choice (const juce::StringArray& texts, int firstValue)
{
    juce::Array<juce::var> values;

    for (int i = 0; i < texts.size(); ++i)
        values.add (firstValue + i);

    return choice (texts, values);
}

RowKind Rows::choice (const juce::StringArray& texts, const juce::Array<juce::var>& values)
{
    return kindOf<ChoiceRow> (texts, values);
}

RowKind Rows::textChoice (const juce::StringArray& texts)
{
    juce::Array<juce::var> values;

    for (const auto& text : texts)
        values.add (text);

    return choice (texts, values);
}

RowKind Rows::text (int maxCharacters)             { return kindOf<ValidatedTextPropertyComponent> (maxCharacters, false); }
RowKind Rows::multiLineText (int maxCharacters)    { return kindOf<ValidatedTextPropertyComponent> (maxCharacters, true); }
RowKind Rows::integer (int minimum, int maximum)   { return kindOf<IntegerRow> (minimum, maximum); }

RowTable operator+ (RowTable first, const RowTable& second)
{
    first.insert (first.end(), second.begin(), second.end());
    return first;
}

std::unique_ptr<PropertyRow> createRow (const juce::ValueTree& node, const RowSpec& spec)
{
    auto row = spec.kind ({ node, spec.property, spec.label });

    if (! spec.valueWhenAbsent.isVoid())
        row->setValueWhenAbsent (spec.valueWhenAbsent);

    return row;
}

juce::Array<juce::PropertyComponent*> createRows (const juce::ValueTree& node, const RowTable& table,
                                                  const std::function<void (const juce::Identifier&)>& onPress)
{
    juce::Array<juce::PropertyComponent*> rows;

    for (const auto& spec : table)
    {
        auto row = createRow (node, spec);

        if (onPress != nullptr)
            row->onPress = [onPress, property = spec.property] { onPress (property); };

        rows.add (row.release());
    }

    return rows;
}
