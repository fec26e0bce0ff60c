#pragma once

/** Stacks the parts of one column: strips of fixed heights at the ends, and a body that takes the rest.
    The parts belong to others, and may go at any time.
*/
class DockColumnLayout final : public juce::Component
{
public:
    /** Each null component and each height of 0 leaves a part out. */
    void setComponents (juce::Component* header, int headerHeight, juce::Component* second, int secondHeight,
                        juce::Component* body, juce::Component* footer, int footerHeight);

    bool isEmpty() const    { return getNumChildComponents() == 0; }
    void resized() override;

private:
    struct Part
    {
        SafePointer<juce::Component> component;
        int height = 0;
    };

    void replace (Part&, juce::Component*, int height);

    Part header, second, body, footer;
};
