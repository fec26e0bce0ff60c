#pragma once

#include "controls/InterfaceBackground.h"

/** The interface's background as the canvas shows it: with the editor's grid. */
class CanvasBackground
{
public:
    explicit CanvasBackground (juce::ValueTree gui) : guiState (gui), background (gui) {}

    /** Loads the picture anew. Returns whether the interface shows it. */
    bool loadPicture();

    /** Colour or tint have changed. */
    void markTintDirty() noexcept    { background.markTintDirty(); }

    void paint (juce::Graphics&, juce::Rectangle<int> area, bool showGrid);

private:
    void paintGrid (juce::Graphics&, juce::Rectangle<int> area) const;

    juce::ValueTree guiState;
    InterfaceBackground background;
};
