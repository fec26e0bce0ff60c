#include "widgets/dialogs/NewWindowPlace.h"

namespace
{
    /** Lives in the window's properties, so exactly as long as the window. */
    class PlaceHolder final : public juce::ReferenceCountedObject,
                              private juce::ComponentListener
    {
    public:
        explicit PlaceHolder (juce::Component& window) : place (window.getBounds())    { window.addComponentListener (this); }

    private:
        void componentMovedOrResized (juce::Component& window, bool, bool) override
        {
            const auto hasGrown = window.getWidth() > place.getWidth() || window.getHeight() > place.getHeight(); // tiled, or maximised
            const auto hasShrunk = ! hasGrown && (window.getWidth() < place.getWidth() || window.getHeight() < place.getHeight());
            const auto* withEdges = dynamic_cast<juce::ResizableWindow*> (&window);
            const auto mayShrink = withEdges != nullptr && withEdges->isResizable();

            if (hasGrown || window.isMouseButtonDown (true) || ! (window.getPosition().isOrigin() || (hasShrunk && ! mayShrink)))
                place = window.getBounds();
            else if (juce::Time::getMillisecondCounter() - birthMs < holdMs)
                window.setBounds (place);
        }

        static constexpr juce::uint32 holdMs = 5000; // later it is the user, through the window manager

        const juce::uint32 birthMs = juce::Time::getMillisecondCounter();
        juce::Rectangle<int> place;
    };
}

void holdNewWindowInPlace (juce::Component& window)
{
    static const juce::Identifier key ("placeHolder");

    if (! window.getProperties().contains (key))
        window.getProperties().set (key, new PlaceHolder (window));
}
