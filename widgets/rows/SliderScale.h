#pragma once

/** What a slider row offers, and how it writes a value. */
struct SliderScale
{
    /** A step of 0 is continuous. A range without length gives a slider that can't be moved. */
    SliderScale (double minimum, double maximum, double step, double skew = 1.0, juce::String unitSuffix = {});

    /** Keeps the range's own mapping, such as a logarithmic one. */
    SliderScale (const juce::NormalisableRange<float>&, juce::String unitSuffix = {});

    juce::String getText (double value) const;

    /** Without the dust of binary steps: 0.3, not 0.30000000000000004. */
    double tidy (double value) const;

    juce::NormalisableRange<double> range;
    bool isEmpty = false;
    juce::String suffix;                            // follows the number as it stands, with its own blank or none
    std::function<juce::String (float)> valueToText; // in place of number and suffix

private:
    int getNumDecimals() const;
};
