#include "tests/designer/CanvasUser.h"
#include "tests/controls/ControlPictures.h"

namespace
{
    /** The item of an open menu with this text. */
    juce::AccessibilityHandler* findItem (juce::Component& component, const juce::String& text)
    {
        if (auto* handler = component.getAccessibilityHandler(); handler != nullptr && handler->getRole() == juce::AccessibilityRole::menuItem && handler->getTitle() == text)
            return handler;

        for (auto* child : component.getChildren())
            if (auto* found = findItem (*child, text))
                return found;

        return nullptr;
    }

    juce::AccessibilityHandler* findItem (const juce::String& text)
    {
        auto& desktop = juce::Desktop::getInstance();

        for (int i = desktop.getNumComponents(); --i >= 0;)
            if (auto* found = findItem (*desktop.getComponent (i), text))
                return found;

        return nullptr;
    }
}

juce::Point<int> getCentre (const juce::ValueTree& node)    { return getBounds (node).getCentre(); }

CanvasUser::CanvasUser (CanvasFixture& fixtureToUse) : fixture (fixtureToUse)
{
    fixture.setTopLeftPosition (100, 100);
    fixture.addToDesktop (juce::ComponentPeer::windowHasTitleBar);
    fixture.setVisible (true);
    waitForFocus();
}

CanvasUser::~CanvasUser()
{
    juce::ModifierKeys::currentModifiers = {};
    juce::PopupMenu::dismissAllActiveMenus();
    fixture.removeFromDesktop();
}

/** Window managers take and give it some time after a window has come or gone. */
void CanvasUser::waitForFocus()
{
    if (! fixture.getPeer()->isFocused())
        fixture.canvas.grabKeyboardFocus();

    ControlPictures::runMessagesUntil ([this] { return fixture.getPeer()->isFocused() && fixture.canvas.hasKeyboardFocus (true); });
}

void CanvasUser::send (juce::Point<int> position)
{
    lastPosition = position;
    fixture.getPeer()->handleMouseEvent (juce::MouseInputSource::InputSourceType::mouse, fixture.getLocalPoint (&fixture.canvas, position.toFloat()),
                                         juce::ModifierKeys::currentModifiers.withoutMouseButtons().withFlags (buttons.getRawFlags()),
                                         juce::MouseInputSource::defaultPressure, juce::MouseInputSource::defaultOrientation,
                                         time += 10);
}

void CanvasUser::press (juce::Point<int> position, juce::ModifierKeys keysHeld, juce::ModifierKeys button)
{
    time += 2000; // or it would be a double click
    juce::ModifierKeys::currentModifiers = keysHeld;
    send (position);
    buttons = button;
    send (position);
}

void CanvasUser::moveTo (juce::Point<int> position)    { send (position); }

void CanvasUser::release()
{
    buttons = {};
    send (lastPosition);
    juce::ModifierKeys::currentModifiers = {};
}

void CanvasUser::click (juce::Point<int> position, juce::ModifierKeys keysHeld)
{
    press (position, keysHeld);
    release();
}

void CanvasUser::drag (juce::Point<int> from, juce::Point<int> to)
{
    press (from);

    for (int step = 1; step <= 5; ++step)
        moveTo (from + (to - from) * step / 5);

    release();
}

bool CanvasUser::chooseFromMenu (juce::Point<int> position, const juce::StringArray& path)
{
    waitForFocus();
    press (position, {}, juce::ModifierKeys::rightButtonModifier);
    release();

    for (const auto& text : path)
    {
        juce::AccessibilityHandler* item = nullptr;

        if (! ControlPictures::runMessagesUntil ([&] { return (item = findItem (text)) != nullptr; }))
            { std::cout << "no item " << text << std::endl; return false; }

        item->getActions().invoke (juce::AccessibilityActionType::press);
    }

    const auto isClosed = ControlPictures::runMessagesUntil ([] { return juce::Component::getNumCurrentlyModalComponents() == 0; });
    ControlPictures::runMessages (20); // only now the item acts
    return isClosed;
}

void CanvasUser::type (int keyCode, juce::ModifierKeys keysHeld)
{
    waitForFocus();
    juce::ModifierKeys::currentModifiers = keysHeld;
    fixture.getPeer()->handleKeyPress ({ keyCode, keysHeld, 0 });
    juce::ModifierKeys::currentModifiers = {};
}
