#pragma once

/** The panel on the left; it shows the browser that goes with the page. */
class AssetBrowser final : public juce::Component
{
public:
    std::function<void()> onToggleVisibility;

    void setShowBetaNotice (bool) {}

    /** Not owned; null for none. */
    void setContent (juce::Component*) {}
};
