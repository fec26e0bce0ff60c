#include "mapping/zones/KeyRangeOverlay.h"

#include "mapping/MappingColours.h"

ZonePart KeyRangeOverlay::getPartAt (juce::Point<int> position) const noexcept
{
    const auto getHandleSize = [] (int extent) { return juce::jmin (5, extent / 4); }; // narrow zones keep a body
    const auto body = bounds.reduced (getHandleSize (bounds.getWidth()), getHandleSize (bounds.getHeight()));

    return position.x < body.getX()       ? ZonePart::lowKey
         : position.x >= body.getRight()  ? ZonePart::highKey
         : position.y >= body.getBottom() ? ZonePart::lowVelocity
         : position.y < body.getY()       ? ZonePart::highVelocity
                                          : ZonePart::body;
}

juce::String KeyRangeOverlay::getTooltip() const
{
    if (sample == nullptr)
        return {};

    const auto toText = [] (juce::Range<int> range) { return juce::String (range.getStart()) + "-" + juce::String (range.getEnd()); };
    return sample->getSampleName() + "\nKeys: " + toText (sample->getKeyRange()) + "\nVel: " + toText (sample->getVelRange());
}

void KeyRangeOverlay::paint (juce::Graphics& g) const
{
    g.setColour ((isSelected ? juce::Colour (159, 255, 254) : MappingColours::highlight).withAlpha ((juce::uint8) 100));
    g.fillRect (bounds);
    g.setColour (juce::Colours::white.withAlpha (isSelected ? 1.0f : 0.4f)); // a narrow zone is half outline
    g.drawRect (bounds);
}
