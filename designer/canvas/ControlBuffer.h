#pragma once

/** Keeps the picture of a control, so that dragging hundreds of them stays smooth.

    The framework's own buffer clears whole design units only: at most zooms, what was drawn at the right and lower
    edge would stay for good.
*/
class ControlBuffer final : public juce::CachedComponentImage
{
public:
    explicit ControlBuffer (juce::Component& controlToBuffer) : control (controlToBuffer) {}

    void paint (juce::Graphics&) override;
    bool invalidateAll() override                             { isOld = true; return true; }
    bool invalidate (const juce::Rectangle<int>&) override    { return invalidateAll(); }
    void releaseResources() override                          { picture = {}; }

private:
    juce::Component& control;
    juce::Image picture;
    float pictureScale = 0.0f;
    bool isOld = true;
};
