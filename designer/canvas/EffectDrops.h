#pragma once

class GUIView;

/** Controls that come from the effect palette: linked to their parameters already, with captions. */
namespace EffectDrops
{
    void addComponent (GUIView&, const juce::var& description, juce::Point<int> position);

    /** A small grid of knobs, one for each parameter. */
    void addModule (GUIView&, const juce::var& description, juce::Point<int> position);
}
