#pragma once

#include "widgets/rows/RowTable.h"

/** Rows of the instrument's parameters: the catalogue's entry of the row's property gives range, choices and default.

        const RowTable delayRows { { "Mix",      IDs::delayMix,      Rows::parameter ("%") },
                                   { "Sync",     IDs::delaySync,     Rows::parameter() },
                                   { "Division", IDs::delayDivision, Rows::parameter() } };
*/
namespace Rows
{
    /** A slider, toggle or choice, as the parameter's kind says. A slider shows the catalogue's value text. */
    RowKind parameter();

    /** The text follows a slider's bare number, or stands beside a toggle's box. */
    RowKind parameter (const juce::String& suffixOrButtonText);

    /** A continuous parameter as a filled bar, with its bare number. */
    RowKind parameterBar();

    /** The switch of a preset's synthesiser. Switched on, that plays alone: hybrid mode ends in the same undo step. */
    RowKind synthSwitch (const juce::String& buttonText = {});
}
