#pragma once

/** The link id for a parameter that was clicked in the dock. The Visual EQ's rows call themselves "veq_band_2_Gain" where a link
    says "veq:band:2:Gain"; all others are link ids already.
*/
juce::String getLinkIDForPickedKey (const juce::String& key);
