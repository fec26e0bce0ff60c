#include "model/instrument/LayerValues.h"

#include "model/FiniteValue.h"
#include "model/IDs.h"

void LayerValues::followAll (const juce::ValueTree& layer)
{
    keyStart = layer.getProperty (IDs::keyStart, 0);
    keyEnd = layer.getProperty (IDs::keyEnd, 127);
    gain = getFiniteValue (layer, IDs::layerGain, 0.0f);
    pan = getFiniteValue (layer, IDs::layerPan, 0.0f);
    attackPct = getFiniteValue (layer, IDs::attackPct, 100.0f);
    decayPct = getFiniteValue (layer, IDs::decayPct, 100.0f);
    sustainPct = getFiniteValue (layer, IDs::sustainPct, 100.0f);
    releasePct = getFiniteValue (layer, IDs::releasePct, 100.0f);
    pitchShift = getFiniteValue (layer, IDs::pitchShift, 0.0f);
}
