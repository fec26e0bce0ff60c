#pragma once

/** What lies under the controls of a designed interface: its colour and picture, tinted if the user wants it so. */
class InterfaceBackground
{
public:
    explicit InterfaceBackground (juce::ValueTree gui) : guiState (std::move (gui)) {}

    void setPicture (const juce::Image&);

    /** Colour or tint have changed. */
    void markTintDirty() noexcept    { tintDirty = true; }

    void paint (juce::Graphics&, juce::Rectangle<int> area);

private:
    void paintUntinted (juce::Graphics&, juce::Rectangle<int> area) const;

    juce::ValueTree guiState;
    juce::Image picture, tinted; // tinting takes too long for every paint
    bool tintDirty = true;
};
