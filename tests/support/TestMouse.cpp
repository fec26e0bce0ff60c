/*
 * Acts as a user's mouse by handing events to the window of the component, so that JUCE itself
 * finds the target and counts the clicks. Moves and buttons go through send, which keeps the last
 * position and advances a clock of its own; the time between events therefore doesn't depend on
 * how fast the test runs.
 */
#include "tests/support/TestMouse.h"

TestMouse::TestMouse (juce::Component& componentToUse) : component (componentToUse)
{
    if (! component.isOnDesktop())
        component.addToDesktop (juce::ComponentPeer::windowIsTemporary);

    component.setVisible (true);
}

TestMouse::~TestMouse()
{
    // Leaves the component with no button down, while there is still a window to take the event.
    send ({ -1, -1 }, {});
    component.removeFromDesktop();
}

void TestMouse::send (juce::Point<int> position, juce::ModifierKeys buttons)
{
    last = position;
    time += interval;
    component.getPeer()->handleMouseEvent (juce::MouseInputSource::InputSourceType::mouse, position.toFloat(), buttons,
                                           juce::MouseInputSource::defaultPressure, juce::MouseInputSource::defaultOrientation, time);
}

void TestMouse::press (juce::Point<int> position, juce::ModifierKeys button)
{
    // Arrives without a button first, so that the press is a change at this very place.
    moveTo (position);
    held = button;
    send (position, held);
}

void TestMouse::release()
{
    held = {};
    send (last, held);
}

void TestMouse::click (juce::Point<int> position)
{
    press (position);
    release();
}

void TestMouse::doubleClick (juce::Point<int> position)
{
    // Events 10 ms apart are close enough for JUCE to see a double click.
    const juce::ScopedValueSetter<int> fast (interval, 10);
    click (position);
    click (position);
}

void TestMouse::turnWheel (juce::Point<int> position, juce::Point<float> distance, juce::ModifierKeys keysHeld)
{
    moveTo (position);
    // The wheel call takes no keys, so they are set globally and cleared afterwards.
    const juce::ScopedValueSetter<juce::ModifierKeys> keys (juce::ModifierKeys::currentModifiers, keysHeld, {});
    component.getPeer()->handleMouseWheel (juce::MouseInputSource::InputSourceType::mouse, position.toFloat(), time += interval,
                                           { distance.x, distance.y, false, false, false });
}

void TestMouse::drag (juce::Point<int> from, juce::Point<int> to)
{
    press (from);
    dragTo (from + (to - from) / 2);
    dragTo (to);
    release();
}
