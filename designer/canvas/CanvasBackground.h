#pragma once

/** What lies under the controls: the interface's colour and picture, the editor's grid, and the tinted picture of everything. */
class CanvasBackground
{
public:
    explicit CanvasBackground (juce::ValueTree gui) : guiState (std::move (gui)) {}

    /** Loads the picture anew. Returns whether the interface shows it. */
    bool loadPicture();

    /** The picture of the tinted interface is made anew at the next paint. */
    void markTintDirty() noexcept    { tintDirty = true; }

    void paint (juce::Graphics&, juce::Component& canvas, bool showGrid);

private:
    void paintGrid (juce::Graphics&, juce::Rectangle<int> area) const;
    void renderTinted (juce::Component& canvas);

    juce::ValueTree guiState;
    juce::Image picture, tinted;
    bool tintDirty = true, rendering = false;
};
