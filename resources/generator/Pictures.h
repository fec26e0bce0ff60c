#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

/*  The pictures that new controls and interfaces show. Sizes are two to three times those of a new control,
    so that they stay crisp on fine displays. Strips have their frames one below the other, lowest value first.
*/

juce::Image drawKnobStrip();
juce::Image drawFaderCap();
juce::Image drawButton (bool on);
juce::Image drawCheckbox (bool on);
juce::Image drawMeter (bool on);
juce::Image drawVUMeterStrip (const juce::Typeface::Ptr& typeface);

/** Two pads side by side: at rest and hit. In grey tones the control can tint it. */
juce::Image drawDrumPad (bool inGreyTones);

juce::Image drawPlate();
juce::Image drawBackground();
juce::Image drawEQShowcaseBackground();
