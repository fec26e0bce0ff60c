#pragma once

/** A mouse over a component that it puts into a window of its own. Events take the framework's usual way. */
class TestMouse
{
public:
    explicit TestMouse (juce::Component& componentToUse);
    ~TestMouse();

    void moveTo (juce::Point<int> position)    { send (position, {}); }
    void press (juce::Point<int> position, juce::ModifierKeys button = juce::ModifierKeys::leftButtonModifier);
    void dragTo (juce::Point<int> position)    { send (position, held); }
    void release();

    void click (juce::Point<int> position);
    void doubleClick (juce::Point<int> position);
    void drag (juce::Point<int> from, juce::Point<int> to);

    /** Up and left are positive; a notch is about 0.2. */
    void turnWheel (juce::Point<int> position, juce::Point<float> distance, juce::ModifierKeys keysHeld = {});

private:
    void send (juce::Point<int> position, juce::ModifierKeys buttons);

    juce::Component& component;
    juce::ModifierKeys held;
    juce::Point<int> last;
    juce::int64 time = juce::Time::currentTimeMillis();
    int interval = 1000; // two clicks are no double click
};
