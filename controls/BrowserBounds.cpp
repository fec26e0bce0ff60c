#include "controls/BrowserBounds.h"

juce::Rectangle<int> getBrowserBounds (juce::Rectangle<int> kept, juce::Rectangle<int> window, juce::Point<int> smallestSize)
{
    constexpr int margin = 20;
    const auto area = window.getWidth() > 2 * margin && window.getHeight() > 2 * margin ? window.reduced (margin) : window;

    const auto width  = juce::jmax (kept.getWidth(),  juce::jmin (area.getWidth(),  smallestSize.x)),
               height = juce::jmax (kept.getHeight(), juce::jmin (area.getHeight(), smallestSize.y));

    if (kept.getWidth() == width && kept.getHeight() == height)
        return kept;

    return juce::Rectangle<int> (width, height).withCentre (kept.isEmpty() ? area.getCentre() : kept.getCentre()).constrainedWithin (area);
}
