#pragma once

#include "export/playground/PlaygroundEngine.h"
#include "widgets/StandInPage.h"

class Playground final : public StandInPage
{
public:
    Playground (PlaygroundEngine&, juce::MidiKeyboardState&) : StandInPage ("Playground") {}
};
