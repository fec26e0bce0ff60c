#include "model/links/ModuleLink.h"

#include "model/IDs.h"

ModuleLink ModuleLink::parse (const juce::String& linkID)
{
    if (! isModuleLink (linkID))
        return {};

    const auto id = linkID.upToFirstOccurrenceOf ("|", false, false).substring (6);
    const auto moduleId = id.fromFirstOccurrenceOf ("_", false, false).upToLastOccurrenceOf ("_", false, false);

    return { id.getIntValue(), moduleId == "global" ? juce::String() : moduleId, id.fromLastOccurrenceOf ("_", false, false) };
}

juce::ValueTree ModuleLink::findModule (const juce::ValueTree& preset) const
{
    if (moduleId.isEmpty())
        return {};

    juce::ValueTree found;
    int index = 0;

    for (const auto& layer : preset)
    {
        if (! layer.hasType (IDs::LAYER))
            continue;

        const auto isMeant = index++ == layerIndex;

        if (found.isValid() && ! isMeant)
            continue;

        if (const auto module = layer.getChildWithProperty (IDs::moduleId, moduleId); module.isValid())
            found = module;
    }

    return found;
}

bool setModuleParameter (juce::ValueTree module, const juce::String& parameter, float value)
{
    if (! juce::Identifier::isValidIdentifier (parameter) || ! module.hasProperty (parameter))
        return false;

    module.setProperty (parameter, (double) value, nullptr);
    return true;
}
