#pragma once

#include "mapping/zones/ZoneDrag.h"

/** The zone of one sample on the map. No component: there may be thousands, and the map draws those that are seen. */
struct KeyRangeOverlay
{
    /** For a position on the map, inside the zone. */
    ZonePart getPartAt (juce::Point<int>) const noexcept;

    juce::String getTooltip() const;
    void paint (juce::Graphics&) const;

    juce::WeakReference<SampleParameters> sample;
    juce::Rectangle<int> bounds {};
    bool isSelected = false;
};
