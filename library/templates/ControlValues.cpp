#include "library/templates/PresetList.h"
#include "library/templates/TemplatePresets.h"
#include "model/instrument/Catalogue.h"
#include "model/visualeq/VisualEQLinking.h"

namespace
{
    std::optional<float> getControlValue (const juce::ValueTree& preset, const juce::String& linkID)
    {
        if (linkID.startsWithIgnoreCase ("veq:") || linkID.startsWithIgnoreCase ("veq_"))
            return Vantrel::VisualEQLinking::getControlValue (preset, linkID);

        if (linkID == IDs::toggleHybridMode.toString())
            return preset[IDs::toggleHybridMode] ? 1.0f : 0.0f;

        const auto index = findCatalogueIndex (linkID);

        if (! juce::isPositiveAndBelow (index, numInstParams))
            return {};

        return toControlValue (index, preset.getProperty (instIDs[(size_t) index], 0.0));
    }
}

void syncTemplateComponentValuesFromPreset (juce::ValueTree node, juce::ValueTree preset)
{
    const auto linkID = node[IDs::linkID].toString();

    if (preset.isValid() && linkID.isNotEmpty())
    {
        if (const auto value = getControlValue (preset, linkID))
        {
            const auto limited = juce::jlimit (0.0f, 1.0f, *value);
            node.setProperty (IDs::componentValue, (double) limited, nullptr);

            if (node.hasType (IDs::BUTTON))
                node.setProperty (IDs::toggleState, limited > 0.5f, nullptr);
        }
    }

    for (auto child : node)
        syncTemplateComponentValuesFromPreset (child, preset);
}
