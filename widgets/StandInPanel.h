#pragma once

/** Shows its name where a panel or a bar will be. Like its surroundings it is dark in both themes. */
class StandInPanel : public juce::Component
{
public:
    explicit StandInPanel (const juce::String& panelName) : Component (panelName) {}

    void paint (juce::Graphics& g) override
    {
        g.fillAll (findColour (juce::PropertyComponent::backgroundColourId));
        g.setColour (findColour (juce::BooleanPropertyComponent::outlineColourId));
        g.drawRect (getLocalBounds());
        g.setColour (findColour (juce::Label::textColourId).withAlpha (0.7f));
        g.setFont (14.0f);
        g.drawText (getName(), getLocalBounds(), juce::Justification::centred);
    }
};
