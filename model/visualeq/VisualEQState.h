#pragma once

#include <juce_data_structures/juce_data_structures.h>

/** The state tree of the Visual EQ below a preset. Message thread; nothing here records undo steps. */
namespace Vantrel::VisualEQLinking
{

/** The preset's "visualEQState" child, created and completed. Existing values stay; on a complete tree nothing changes.
    It doesn't count as unsaved work. */
juce::ValueTree ensureState (juce::ValueTree preset);

namespace detail
{

/** A band index that no project of ours holds comes from a damaged or malicious file. */
constexpr int highestBandIndex = 63;

/** The first child of this type, appended when missing. */
juce::ValueTree ensureChild (juce::ValueTree parent, const juce::Identifier& type);

/** The child at this position as a "Band", with every band before it. Invalid above highestBandIndex. */
juce::ValueTree ensureBand (juce::ValueTree parent, int index);

/** The same below a "DynamicEQ" node. A band that this makes is switched off: an empty one would sound. */
juce::ValueTree ensureDynamicBand (juce::ValueTree parent, int index);

/** A multiband crossover, in either spelling of its type. */
bool isCrossover (const juce::ValueTree& node);

/** gain0 to gain30 */
constexpr int numGraphicGains = 31;
const juce::Identifier& getGraphicGainID (int band);

/** gain0, gain1, ... of a "GraphicEQ" node as one list: 0.00,-3.50 */
juce::String gainsToString (const juce::ValueTree& graphicEQ);
void updateGraphicGainsString (juce::ValueTree graphicEQ);

} // namespace detail
} // namespace Vantrel::VisualEQLinking
