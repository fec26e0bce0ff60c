#pragma once

/** Shows its name where a page will be. */
class StandInPage : public juce::Component
{
public:
    explicit StandInPage (const juce::String& pageName) : Component (pageName) {}

    void paint (juce::Graphics& g) override
    {
        g.setColour (juce::Colours::grey);
        g.setFont (18.0f);
        g.drawText (getName(), getLocalBounds(), juce::Justification::centred);
    }
};
