#include "tests/support/CanvasUser.h"
#include "tests/support/Messages.h"
#include "tests/support/TestPictures.h"

namespace
{
    juce::AccessibilityHandler* findMenuItem (juce::Component& component, const juce::String& text)
    {
        if (auto* handler = component.getAccessibilityHandler();
            handler != nullptr && handler->getRole() == juce::AccessibilityRole::menuItem
            && handler->getTitle() == text)
            return handler;

        for (auto* child : component.getChildren())
            if (auto* found = findMenuItem (*child, text))
                return found;

        return nullptr;
    }

    /** The latest sub-menu's first. */
    juce::AccessibilityHandler* findMenuItem (const juce::String& text)
    {
        auto& desktop = juce::Desktop::getInstance();

        for (int i = desktop.getNumComponents(); --i >= 0;)
            if (auto* found = findMenuItem (*desktop.getComponent (i), text))
                return found;

        return nullptr;
    }

    struct HeldKeys
    {
        explicit HeldKeys (juce::ModifierKeys keys)    { juce::ModifierKeys::currentModifiers = keys; }
        ~HeldKeys()                                    { juce::ModifierKeys::currentModifiers = {}; }
    };
}

juce::Point<int> getCentre (const juce::ValueTree& node)    { return getBounds (node).getCentre(); }

CanvasUser::CanvasUser (CanvasFixture& fixtureToUse) : mouse (fixtureToUse), fixture (fixtureToUse)    { waitForFocus(); }

CanvasUser::~CanvasUser()    { juce::PopupMenu::dismissAllActiveMenus(); }

/** The window system gives it some time after a window has come or gone, and only to one who asks when the window is there.
    The window manager may take it back before the canvas has heard of it, which then thinks that it needn't ask again. */
void CanvasUser::waitForFocus()
{
    runMessagesUntil ([this]
    {
        if (! fixture.getPeer()->isFocused())
            fixture.getPeer()->grabFocus();

        if (! fixture.canvas.hasKeyboardFocus (true))
            fixture.canvas.grabKeyboardFocus();

        return fixture.getPeer()->isFocused() && fixture.canvas.hasKeyboardFocus (true);
    });
}

void CanvasUser::click (juce::Point<int> position, juce::ModifierKeys keysHeld)
{
    const HeldKeys keys (keysHeld);
    mouse.click (position);
}

void CanvasUser::type (int keyCode, juce::ModifierKeys keysHeld)
{
    waitForFocus();
    const HeldKeys keys (keysHeld);
    fixture.getPeer()->handleKeyPress ({ keyCode, keysHeld, 0 });
}

bool CanvasUser::chooseFromMenu (juce::Point<int> position, const juce::StringArray& path)
{
    // A menu closes again at the release when the program is in the background, or a busy machine has made the press long.
    for (int attempt = 0; attempt < 10 && juce::Component::getCurrentlyModalComponent() == nullptr; ++attempt)
    {
        runPendingMessages();
        waitForFocus();
        fixture.getPeer()->grabFocus();
        mouse.press (position, juce::ModifierKeys::rightButtonModifier);
        mouse.release();
    }

    for (const auto& text : path)
    {
        juce::AccessibilityHandler* item = nullptr;

        if (! runMessagesUntil ([&] { return (item = findMenuItem (text)) != nullptr; }))
            return false;

        item->getActions().invoke (juce::AccessibilityActionType::press);
    }

    const auto isClosed = runMessagesUntil ([&] { return findMenuItem (path[path.size() - 1]) == nullptr; });
    runMessages (20); // only now the item acts
    return isClosed;
}
