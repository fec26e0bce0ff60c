#include "mapping/waveform/EditorSlider.h"

#include "widgets/rows/TypedNumber.h"

EditorSlider::EditorSlider (const juce::String& captionText, juce::String undoStepName, juce::NormalisableRange<double> range)
    : Slider (LinearHorizontal, TextBoxLeft), caption ({}, captionText), stepName (std::move (undoStepName))
{
    setLookAndFeel (&look.get());
    setTitle (captionText);
    setTextBoxStyle (TextBoxLeft, false, 40, 20);
    setNormalisableRange (range);

    caption.setJustificationType (juce::Justification::centred);
    caption.setFont (juce::FontOptions (11.0f));
    caption.setBorderSize ({});
}

void EditorSlider::valueChanged()
{
    std::optional<UndoStep> ownStep; // of an arrow key

    if (dragStep.has_value())
        dragStep->resume();
    else
        ownStep.emplace (stepName);

    juce::NullCheckedInvocation::invoke (onMoved, getValue());
}

double EditorSlider::getValueFromText (const juce::String& text)    { return readTypedNumber (text).value_or (getValue()); }
