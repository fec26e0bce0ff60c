#pragma once

/** The panel on the left; it shows the browser that goes with the page. */
class AssetBrowser final : public juce::Component
{
public:
    AssetBrowser();

    std::function<void()> onToggleVisibility;

    void setShowBetaNotice (bool);

    /** Not owned, and may go at any time; null for none. */
    void setContent (juce::Component*);

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    juce::Label title { {}, "Assets / Components" },
                betaNotice { {}, "BETA NOTICE: This panel is still under development. Some connectivity features may be limited." };
    juce::TextButton hideButton { "Hide" };
    SafePointer<juce::Component> content;
};
