#pragma once

#include "widgets/rows/RowSliderLook.h"
#include "widgets/rows/UndoStep.h"

/** A slider of the waveform editor, with a value box, and a caption above it. A drag or a typed number is one undo step. */
class EditorSlider final : public juce::Slider
{
public:
    EditorSlider (const juce::String& captionText, juce::String undoStepName, juce::NormalisableRange<double>);
    ~EditorSlider() override    { setLookAndFeel (nullptr); }

    /** By the user; called within the step. */
    std::function<void (double value)> onMoved;

    juce::Label caption;

private:
    void startedDragging() override    { dragStep.emplace (stepName); }
    void stoppedDragging() override    { dragStep.reset(); }
    void valueChanged() override;
    double getValueFromText (const juce::String&) override;

    const juce::String stepName;
    std::optional<UndoStep> dragStep;
    juce::SharedResourcePointer<RowSliderLook> look;
};
