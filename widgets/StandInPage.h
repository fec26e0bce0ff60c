#pragma once

#include "widgets/themes/ThemeManager.h"

/** Shows its name where a page will be. */
class StandInPage : public juce::Component
{
public:
    explicit StandInPage (const juce::String& pageName) : Component (pageName) {}

    void paint (juce::Graphics& g) override
    {
        const auto& theme = ThemeManager::getInstance().getCurrentTheme();
        g.fillAll (theme.background);
        g.setColour (theme.text);
        g.setFont (juce::FontOptions (24.0f, juce::Font::bold));
        g.drawText (getName(), getLocalBounds(), juce::Justification::centred);
    }
};
