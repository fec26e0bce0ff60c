#pragma once

/** Draws the titled box that groups controls in a designed interface. */
namespace PanelBox
{
    constexpr int headerHeight = 28;
    const juce::Colour background { 0xff2a2a2a }, header { 0xff3a3a3a }, border { 0xff4a4a4a }; // of panels that store none

    void draw (juce::Graphics&, juce::Rectangle<int> area, const juce::ValueTree& panelNode);
}
