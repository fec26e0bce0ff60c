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

            if (! window.getPosition().isOrigin() || hasGrown || window.isMouseButtonDown (true))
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
