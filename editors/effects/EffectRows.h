#pragma once

#include "widgets/rows/RowTable.h"

/** The rows of one effect of a preset, with labels that count on the title above them. */
struct EffectSection
{
    juce::String title;
    RowTable rows;
    std::vector<juce::Identifier> switches; // the effect is in use when one of them isn't 0, or when it has none

    bool isInUse (const juce::ValueTree& preset) const;
};

/** As the effect panel shows them, in its order. */
const std::vector<EffectSection>& getEffectSections();

/** The same rows as one list, with labels that name their effect. The delay's tempo rows aren't among them. */
const RowTable& getEffectRowsAsList();
