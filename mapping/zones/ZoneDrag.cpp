#include "mapping/zones/ZoneDrag.h"

ZoneDrag::ZoneDrag (SampleParameters& sampleToMove, ZonePart heldPart, juce::Point<int> pressPosition, juce::Range<int> layerKeys)
    : sample (&sampleToMove), part (heldPart), pressedAt (pressPosition),
      keyLimits (layerKeys), keysAtPress (sampleToMove.getKeyRange()), velocitiesAtPress (sampleToMove.getVelRange())
{
}

void ZoneDrag::moveTo (juce::Point<int> position, const ZoneGrid& grid)
{
    constexpr int shortestDrag = 3; // pixels; a hand moves less than that in a click

    if (sample == nullptr || grid.isEmpty() || (! step.has_value() && position.getDistanceFrom (pressedAt) < shortestDrag))
        return;

    if (! step.has_value())
        step.emplace (part == ZonePart::lowVelocity || part == ZonePart::highVelocity ? "Set Velocity Range" : "Set Key Range");

    step->resume();

    const auto key = grid.getKeyAt (position.x);
    const auto edgeKey = keyLimits.clipValue (key); // else an edge that is pulled beyond them would push the other one
    const auto velocity = grid.getVelocityAt (position.y);
    const auto setKeys = [this] (juce::Range<int> keys) { sample->setKeyRange (keyLimits.constrainRange (keys)); };
    const auto setVelocities = [this] (juce::Range<int> range) { sample->setVelRange (juce::Range (0, 127).constrainRange (range)); };

    switch (part)
    {
        case ZonePart::lowKey:          setKeys (keysAtPress.withStart (edgeKey)); break;
        case ZonePart::highKey:         setKeys ({ keysAtPress.getStart(), edgeKey }); break;
        case ZonePart::lowVelocity:     setVelocities (velocitiesAtPress.withStart (velocity)); break;
        case ZonePart::highVelocity:    setVelocities ({ velocitiesAtPress.getStart(), velocity }); break;

        case ZonePart::body:
            setKeys (keysAtPress + (key - grid.getKeyAt (pressedAt.x)));
            setVelocities (velocitiesAtPress + grid.getVelocityChange (position.y - pressedAt.y));
            break;
    }
}
