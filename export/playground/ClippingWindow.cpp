#include "export/playground/ClippingWindow.h"

ClippingWindow::ClippingWindow (juce::Component& contentToShow) : ComponentMovementWatcher (this), content (contentToShow)
{
    window.setOpaque (true);
    window.addAndMakeVisible (content);
}

ClippingWindow::~ClippingWindow()    { window.removeAllChildren(); }

void ClippingWindow::follow()
{
    auto* peer = getPeer();
    auto* handle = peer != nullptr ? peer->getNativeHandle() : nullptr;
    const auto isShown = isShowing() && ! getLocalBounds().isEmpty();

    if (handle != parentHandle)
    {
        window.removeFromDesktop();
        parentHandle = nullptr;
    }

    content.setBounds (getLocalBounds());

    if (peer != nullptr && ! getLocalBounds().isEmpty())
        window.setBounds (peer->getComponent().getLocalArea (this, getLocalBounds()));

    if (isShown && parentHandle == nullptr) // not before it is needed
        window.addToDesktop (0, parentHandle = handle);

    window.setVisible (isShown);
}
