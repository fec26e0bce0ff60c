#pragma once

#include "widgets/themes/CustomLookAndFeel.h"

/** While it lives, the whole program looks as it says, windows and menus too. */
class ApplicationLook
{
public:
    explicit ApplicationLook (juce::Component& mainComponent);
    ~ApplicationLook();

private:
    juce::CustomLookAndFeel lookAndFeel;
    juce::Component& component;
};
