#include "widgets/rows/SliderScale.h"

/** The number that was written down: 0.1f is 0.1, not 0.100000001. */
static double widen (float value)
{
    return juce::String::toDecimalStringWithSignificantFigures ((double) value, 6).getDoubleValue();
}

SliderScale::SliderScale (double minimum, double maximum, double step, double skew, juce::String unitSuffix)
    : isEmpty (! (maximum > minimum)), suffix (std::move (unitSuffix))
{
    range = { minimum, isEmpty ? minimum + 1.0 : maximum, widen ((float) step), skew };
}

SliderScale::SliderScale (const juce::NormalisableRange<float>& source, juce::String unitSuffix)
    : SliderScale (widen (source.start), widen (source.end), source.interval, widen (source.skew), std::move (unitSuffix))
{
    const auto hasOwnMapping = std::abs (range.convertTo0to1 (range.snapToLegalValue (source.convertFrom0to1 (0.5f))) - 0.5) > 0.1
                                && source.interval <= 0.0f;

    if (hasOwnMapping)
        range = { range.start, range.end,
                  [source] (double, double, double position) { return (double) source.convertFrom0to1 ((float) position); },
                  [source] (double, double, double value)    { return (double) source.convertTo0to1 ((float) value); } };
}

int SliderScale::getNumDecimals() const
{
    if (range.interval <= 0.0)
        return range.end - range.start >= 1000.0 ? 1 : 3;

    auto decimals = 0;

    for (auto step = range.interval; decimals < 7 && std::abs (step - std::round (step)) > 1.0e-9; step *= 10.0)
        ++decimals;

    return decimals;
}

double SliderScale::tidy (double value) const
{
    const auto factor = std::pow (10.0, getNumDecimals());
    return std::round (value * factor) / factor + 0.0; // no -0
}

juce::String SliderScale::getText (double value) const
{
    if (valueToText != nullptr)
        return valueToText ((float) value);

    const auto decimals = getNumDecimals();
    return (decimals > 0 ? juce::String (tidy (value), decimals) : juce::String ((juce::int64) tidy (value))) + suffix;
}
