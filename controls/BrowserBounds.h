#pragma once

constexpr juce::Point<int> smallestPresetBrowser { 760, 620 }, smallestExpansionBrowser { 520, 360 };

/** The place that the interface keeps for a browser, made large enough to work in and moved so that it lies in the window. */
juce::Rectangle<int> getBrowserBounds (juce::Rectangle<int> kept, juce::Rectangle<int> window, juce::Point<int> smallestSize);
