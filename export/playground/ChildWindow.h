#pragma once

/** A system window inside the one that this component is in, exactly on this component's place. */
class ChildWindow final : public juce::Component,
                          private juce::ComponentMovementWatcher
{
public:
    explicit ChildWindow (juce::Colour background);

    /** The parent of all that is to be shown in it. */
    juce::Component& getContent() noexcept    { return window; }

private:
    void follow();

    void componentMovedOrResized (bool, bool) override    { follow(); }
    void componentPeerChanged() override                  { follow(); }
    void componentVisibilityChanged() override            { follow(); }
    using ComponentMovementWatcher::componentMovedOrResized;
    using ComponentMovementWatcher::componentVisibilityChanged;

    struct Window final : juce::Component
    {
        void paint (juce::Graphics& g) override    { g.fillAll (background); }
        juce::Colour background;
    };

    Window window;
    void* parentHandle = nullptr;
};
