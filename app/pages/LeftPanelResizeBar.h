#pragma once

/** The edge of the left panel, which the user drags to make it wider. */
class LeftPanelResizeBar final : public juce::Component
{
public:
    /** Called during a drag, with the distance from where it began. */
    std::function<void (int distance)> onDrag;
};
