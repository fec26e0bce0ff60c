#include "library/templates/PresetList.h"

#include "library/presets/PresetTrees.h"
#include "model/instrument/PresetReplacement.h"

void replacePresets (juce::ValueTree instrument, const std::vector<juce::ValueTree>& presets)
{
    const PresetReplacement replacement (instrument);

    for (int i = instrument.getNumChildren(); --i >= 0;)
        if (isPresetState (instrument.getChild (i)))
            instrument.removeChild (i, nullptr);

    for (const auto& preset : presets)
        instrument.appendChild (preset, nullptr);

    instrument.setProperty (IDs::selectedPresetIndex, 0, nullptr);
}
