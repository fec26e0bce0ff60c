#include "export/playground/ChildWindow.h"

ChildWindow::ChildWindow (juce::Colour background) : ComponentMovementWatcher (this)
{
    window.background = background;
    window.setOpaque (true);
}

void ChildWindow::follow()
{
    auto* peer = getPeer();
    auto* handle = peer != nullptr ? peer->getNativeHandle() : nullptr;
    const auto hasPlace = peer != nullptr && ! getLocalBounds().isEmpty();

    if (handle != parentHandle)
    {
        window.removeFromDesktop();
        parentHandle = nullptr;
    }

    if (hasPlace)
        window.setBounds (peer->getComponent().getLocalArea (this, getLocalBounds()));

    auto isShown = hasPlace; // not isShowing: nothing tells when a minimised window comes back

    for (const Component* level = this; level != nullptr; level = level->getParentComponent())
        isShown = isShown && level->isVisible();

    if (isShown && parentHandle == nullptr) // not before it is needed
    {
        parentHandle = handle;
        window.addToDesktop (0, parentHandle);
    }

    window.setVisible (isShown);
}
