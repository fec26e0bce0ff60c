#include "widgets/rows/SliderRows.h"

#include "services/RUndoManager.h"
#include "widgets/rows/RowSliderLook.h"
#include "widgets/rows/TypedNumber.h"

class SliderRow::RowSlider final : public juce::Slider
{
public:
    explicit RowSlider (SliderRow& owner) : row (owner)    { setLookAndFeel (&look.get()); }
    ~RowSlider() override                                  { setLookAndFeel (nullptr); }

    // These come at once, where the framework's callbacks may come after the drag has ended.
    void startedDragging() override    { row.beginGesture(); }
    void stoppedDragging() override    { row.endGesture(); }
    void valueChanged() override       { row.sliderMoved(); }

    juce::String getTextFromValue (double value) override        { return row.getBoxText (value); }
    double getValueFromText (const juce::String& text) override  { return readTypedNumber (text).value_or (getValue()); }

private:
    SliderRow& row;
    juce::SharedResourcePointer<RowSliderLook> look;
};

SliderRow::SliderRow (const Target& target, SliderScale sliderScale, juce::Slider::SliderStyle style)
    : PropertyRow (target), scale (std::move (sliderScale)), slider (std::make_unique<RowSlider> (*this))
{
    slider->setTitle (target.label);
    slider->setSliderStyle (style);
    slider->setTextBoxStyle (juce::Slider::TextBoxLeft, slider->isTwoValue(), 60, 20);
    slider->setNormalisableRange (scale.range);
    slider->setScrollWheelEnabled (false); // the wheel scrolls the panel
    slider->setEnabled (! scale.isEmpty);
    addAndMakeVisible (*slider);
}

SliderRow::~SliderRow() = default;

juce::Slider& SliderRow::getSlider() noexcept    { return *slider; }

double SliderRow::limit (const juce::var& stored) const
{
    const auto value = (double) stored;
    return scale.isEmpty ? scale.range.start : scale.range.snapToLegalValue (std::isfinite (value) ? value : 0.0);
}

void SliderRow::refresh()
{
    slider->setValue (limit (getStoredValue()), juce::dontSendNotification);
    slider->updateText();
}

void SliderRow::sliderMoved()    { commit (scale.tidy (slider->getValue())); }

//==============================================================================
ThumbSliderPropertyComponent::ThumbSliderPropertyComponent (const Target& target, SliderScale sliderScale)
    : SliderRow (target, std::move (sliderScale), juce::Slider::LinearHorizontal)
{
    refresh();
}

BlockSliderPropertyComponent::BlockSliderPropertyComponent (const Target& target, SliderScale sliderScale)
    : SliderRow (target, std::move (sliderScale), juce::Slider::LinearBar)
{
    refresh();
}

//==============================================================================
namespace juce
{
TwoValueSliderPropertyComponent::TwoValueSliderPropertyComponent (const Target& target, const Identifier& upperEnd,
                                                                  SliderScale sliderScale)
    : SliderRow (target, std::move (sliderScale), Slider::TwoValueHorizontal), upperProperty (upperEnd)
{
    refresh();
}

void TwoValueSliderPropertyComponent::refresh()
{
    getSlider().setMinAndMaxValues (getMinValue(), getMaxValue(), dontSendNotification);
    getSlider().updateText();
}

String TwoValueSliderPropertyComponent::getBoxText (double) const
{
    return scale.getText (getMinValue()) + " to " + scale.getText (getMaxValue());
}

void TwoValueSliderPropertyComponent::sliderMoved()
{
    struct End { Identifier property; double shown, wanted; };

    std::array<End, 2> ends { End { getProperty(), getMinValue(), getSlider().getMinValue() },
                              End { upperProperty, getMaxValue(), getSlider().getMaxValue() } };

    if (ends[0].wanted > ends[1].shown) // nobody may hear of a range that ends before it starts
        std::swap (ends[0], ends[1]);

    edit ([&, target = getNode()]() mutable
    {
        for (const auto& end : ends)
            if (target.isValid() && ! approximatelyEqual (end.shown, end.wanted))
                target.setProperty (end.property,
                                    exactlyEqual (scale.range.interval, 1.0) ? var (roundToInt (end.wanted))
                                                                             : var (scale.tidy (end.wanted)),
                                    RUndoManager::get());
    });
}
}
