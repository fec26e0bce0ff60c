#pragma once

#include "tests/support/CanvasFixture.h"
#include "tests/support/TestMouse.h"

/** Works on a canvas with mouse, keys and menus. Positions are the canvas's. */
class CanvasUser
{
public:
    explicit CanvasUser (CanvasFixture&);
    ~CanvasUser();

    void click (juce::Point<int> position, juce::ModifierKeys keysHeld = {});
    void type (int keyCode, juce::ModifierKeys keysHeld = {});

    /** Opens the menu there and chooses the last of these items, inside of the others. Returns false when there is none. */
    bool chooseFromMenu (juce::Point<int> position, const juce::StringArray& path);

    TestMouse mouse;

private:
    void waitForFocus();

    CanvasFixture& fixture;
};

/** Inside a control, away from the edges that resize it. */
juce::Point<int> getCentre (const juce::ValueTree& controlNode);
