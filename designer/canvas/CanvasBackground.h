#pragma once

/** What lies under the controls: the interface's colour and picture, tinted if the user wants it so, and the editor's grid. */
class CanvasBackground
{
public:
    explicit CanvasBackground (juce::ValueTree gui) : guiState (std::move (gui)) {}

    /** Loads the picture anew. Returns whether the interface shows it. */
    bool loadPicture();

    /** Colour or tint have changed. */
    void markTintDirty() noexcept    { tintDirty = true; }

    void paint (juce::Graphics&, juce::Rectangle<int> area, bool showGrid);

private:
    void paintUntinted (juce::Graphics&, juce::Rectangle<int> area) const;
    void paintGrid (juce::Graphics&, juce::Rectangle<int> area) const;

    juce::ValueTree guiState;
    juce::Image picture, tinted; // tinting takes too long for every paint
    bool tintDirty = true;
};
