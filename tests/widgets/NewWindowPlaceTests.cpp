#include "widgets/dialogs/NewWindowPlace.h"

struct NewWindowPlaceTests final : juce::UnitTest
{
    NewWindowPlaceTests() : UnitTest ("New window's place", "widgets") {}

    void runTest() override
    {
        beginTest ("a new dialog may be moved, but falls back neither into the corner where it was born nor to its size there");

        const juce::Rectangle<int> moved (300, 200, 600, 500);
        juce::Component window;
        window.setBounds (moved.translated (40, 40));
        holdNewWindowInPlace (window);

        for (const auto reported : { moved, moved.withZeroOrigin(), juce::Rectangle<int> (1, 1), moved.withHeight (58) })
        {
            window.setBounds (reported);
            expect (window.getBounds() == moved, reported.toString());
        }
    }
};

static NewWindowPlaceTests newWindowPlaceTests;
