#pragma once

#include "app/pages/PlaygroundEngine.h"
#include "app/pages/StandInPage.h"

class Playground final : public StandInPage
{
public:
    Playground (PlaygroundEngine&, juce::MidiKeyboardState&) : StandInPage ("Playground") {}
};
