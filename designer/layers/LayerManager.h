#pragma once

class GUIView;

/** What the dock's tab "Layers" shows: the layers of the interface and its panels. */
class LayerManager final : public juce::Component
{
public:
    LayerManager (juce::ValueTree /*project*/, GUIView&) {}
};
