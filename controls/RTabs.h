#pragma once

/** The tabs of a designed interface, with a coloured page each. The pages hold nothing: the controls of a tab lie above them. */
class RTabs : public juce::TabbedComponent
{
public:
    static constexpr int barDepth = 30;

    explicit RTabs (const juce::ValueTree& containerNode);
    ~RTabs() override;

    std::function<void (int newIndex)> onTabChanged;

private:
    void currentTabChanged (int newIndex, const juce::String&) override;

    juce::LookAndFeel_V4 look; // the same in program and plug-in

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (RTabs)
};
