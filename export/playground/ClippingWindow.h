#pragma once

/** Shows a component in a system window of its own, which lies exactly on this one's place.

    A plug-in's editor is such a window itself. It covers whatever the program draws, and only another window can cut off
    the parts that are scrolled out of sight. */
class ClippingWindow final : public juce::Component,
                             private juce::ComponentMovementWatcher
{
public:
    /** The content must outlive this. */
    explicit ClippingWindow (juce::Component& contentToShow);
    ~ClippingWindow() override;

private:
    void follow();

    void componentMovedOrResized (bool, bool) override    { follow(); }
    void componentPeerChanged() override                  { follow(); }
    void componentVisibilityChanged() override            { follow(); }
    using ComponentMovementWatcher::componentMovedOrResized;
    using ComponentMovementWatcher::componentVisibilityChanged;

    struct Window final : juce::Component
    {
        void paint (juce::Graphics& g) override    { g.fillAll (findColour (juce::ResizableWindow::backgroundColourId)); }
    };

    void colourChanged() override    { copyAllExplicitColoursTo (window); }

    juce::Component& content;
    Window window;
    void* parentHandle = nullptr;
};
