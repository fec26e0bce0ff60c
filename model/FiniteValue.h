#pragma once

#include <juce_data_structures/juce_data_structures.h>

/** A property as number for the audio thread. Damaged files hold "nan" and "inf", which must not reach the speakers. */
inline float getFiniteValue (const juce::ValueTree& node, const juce::Identifier& property, float standard)
{
    const auto value = (float) node.getProperty (property, standard);
    return std::isfinite (value) ? value : standard;
}
