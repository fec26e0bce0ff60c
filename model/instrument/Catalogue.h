#pragma once

#include "model/instrument/ParameterNames.h"

#include <juce_data_structures/juce_data_structures.h>

/** Everything that is known about a preset's parameters: tables indexed alike, one entry a parameter.
    Constant from the start of the program on, so any thread may read them. */

/** Names the entries: Index::filterCutoff is 15. */
namespace Index
{
enum CatalogueIndex : int
{
#define VANTREL_INDEX(name) name,
    VANTREL_FOR_EACH_PARAMETER (VANTREL_INDEX)
#undef VANTREL_INDEX
};
}

inline constexpr int numInstParams = Index::numParams;               // the parameters come first...
inline constexpr int numCatalogueEntries = Index::midiMonitor + 1;   // ...then link targets that are no parameters

static_assert (numInstParams == 179 && numCatalogueEntries == 184,
               "A new name in ParameterNames.h needs its entry at the same place in Catalogue.cpp. Then count it here.");

enum ParameterKind : int { continuousParameter, toggleParameter, choiceParameter };

template <typename Type> using CatalogueTable = std::array<Type, (size_t) numCatalogueEntries>;

extern const CatalogueTable<juce::Identifier> instIDs;                      // the property of a PRESET node
extern const CatalogueTable<juce::String> linkIDs;                          // the display name
extern const CatalogueTable<int> lTypes;                                    // a ParameterKind
extern const CatalogueTable<juce::StringArray> lChoices;                    // one empty text where there is no choice
extern const CatalogueTable<juce::NormalisableRange<float>> lParamRanges;
extern const CatalogueTable<juce::var> lParamDefaults;                      // void for what is no parameter
extern const CatalogueTable<std::function<juce::String (float)>> linkValueToTextFunctions; // from the parameter's own unit

/** Display names by the numbers that old interfaces stored as link ids; some are empty. */
extern const std::array<juce::String, 36> legacyLinkIDs;

//==============================================================================
// The settings of a layer that controls can be linked to
inline constexpr int numLayerParams = 8;
extern const std::array<juce::String, numLayerParams> layerParamString;
extern const std::array<juce::NormalisableRange<float>, numLayerParams> lLayerParamRanges;

//==============================================================================
extern const juce::NormalisableRange<float> percentageRange, doublePercentageRange, panRange, tuneRange;
extern const juce::NormalisableRange<float> frequencyRangeFloat; // 20 Hz to 20 kHz, every octave equally long

//==============================================================================
extern const juce::StringArray synthModeStrs, numVoicesStrs, bendRangeStrs, lfoTypeStrs, lfoRoutingStrs,
                               filterTypeStrs, filterSlopeStrs, filterQStrs, delayDivisionStrs, irStrs,
                               arpModeStrs, arpOctaveStrs, arpGateStrs, arpStepsStrs, arpPatternStrs,
                               synthWaveformStrs, synthUnisonStrs, fmAlgorithmStrs, flangerLfoShapeStrs, tremoloWaveformStrs;

//==============================================================================
/** The entry that a control's link id means, by property name or display name; -1 when there is none.
    From numInstParams on it is no parameter. */
int findCatalogueIndex (const juce::String& linkID);

/** The same for the property of a PRESET node, -1 when it is no parameter. */
int findParameterIndex (const juce::Identifier& property);

/** The PRESET property that a control with this link id writes. Unknown ids name a property of their own;
    null when the id is empty or not plain ASCII, which no project file could hold. */
juce::Identifier getLinkedProperty (const juce::String& linkID);

/** Turns the number that an old interface stored as link id into the display name; other ids stay as they are. */
juce::String resolveLegacyLinkID (const juce::String& linkID);

/** What a control at this position (0 to 1) stores: double, bool or int by the parameter's kind.
    The position itself when the index is no parameter, the default for what is no number. */
juce::var toStoredValue (int index, float control);

/** The position (0 to 1) of a control that shows this value. */
float toControlValue (int index, const juce::var& stored);
