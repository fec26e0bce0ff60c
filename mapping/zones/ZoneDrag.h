#pragma once

#include "mapping/zones/ZoneGrid.h"
#include "model/instrument/SampleParameters.h"
#include "widgets/rows/UndoStep.h"

/** Where a zone is held. */
enum class ZonePart { body, lowKey, highKey, lowVelocity, highVelocity };

/** One press of the mouse on a zone, up to its release. Writes the sample's ranges once the mouse really moves,
    as one undo step. */
class ZoneDrag
{
public:
    ZoneDrag (SampleParameters&, ZonePart, juce::Point<int> pressPosition, juce::Range<int> layerKeys);

    void moveTo (juce::Point<int> position, const ZoneGrid&);

private:
    const juce::WeakReference<SampleParameters> sample;
    const ZonePart part;
    const juce::Point<int> pressedAt;
    const juce::Range<int> keyLimits, keysAtPress, velocitiesAtPress;
    std::optional<UndoStep> step; // from the first real move on

    JUCE_DECLARE_NON_COPYABLE (ZoneDrag)
};
