#pragma once

#include "widgets/themes/CustomLookAndFeel.h"

namespace StyledAlert
{
    struct Look
    {
        juce::SharedResourcePointer<juce::CustomLookAndFeel> look; // outlives the window
    };
}

/** An alert that looks as the program does, also in a plug-in. */
class StyledAlertWindow : private StyledAlert::Look,
                          public juce::AlertWindow
{
public:
    StyledAlertWindow (const juce::String& title, const juce::String& message, juce::MessageBoxIconType icon,
                       juce::Component* owner = nullptr)
        : AlertWindow (title, message, icon, owner)
    {
        setLookAndFeel (&look.get());
    }
};
