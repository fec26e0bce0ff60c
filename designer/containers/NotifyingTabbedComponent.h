#pragma once

/** Tabs at the top that report which one is shown, once there is a listener. */
class NotifyingTabbedComponent final : public juce::TabbedComponent
{
public:
    NotifyingTabbedComponent() : TabbedComponent (juce::TabbedButtonBar::TabsAtTop) {}

    std::function<void (int newIndex)> onTabChanged;

private:
    void currentTabChanged (int newIndex, const juce::String&) override
    {
        if (onTabChanged != nullptr)
            onTabChanged (newIndex);
    }
};
