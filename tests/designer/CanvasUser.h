#pragma once

#include "tests/designer/CanvasFixture.h"

/** Works on a canvas in a window of its own with mouse and keys, as the window system delivers them. Positions are the canvas's. */
class CanvasUser
{
public:
    explicit CanvasUser (CanvasFixture&);
    ~CanvasUser();

    void press (juce::Point<int> position, juce::ModifierKeys keysHeld = {}, juce::ModifierKeys button = juce::ModifierKeys::leftButtonModifier);
    void moveTo (juce::Point<int> position); // drags while a button is down
    void release();

    void click (juce::Point<int> position, juce::ModifierKeys keysHeld = {});
    void drag (juce::Point<int> from, juce::Point<int> to);

    /** Opens the menu there and chooses this item, inside of these sub-menus. Returns false when there is none. */
    bool chooseFromMenu (juce::Point<int> position, const juce::StringArray& path);

    void type (int keyCode, juce::ModifierKeys keysHeld = {});

private:
    void waitForFocus();
    void send (juce::Point<int> position);

    CanvasFixture& fixture;
    juce::ModifierKeys buttons;
    juce::Point<int> lastPosition;
    juce::int64 time = juce::Time::currentTimeMillis();
};

/** Inside a control, away from the edges that resize it. */
juce::Point<int> getCentre (const juce::ValueTree& controlNode);
