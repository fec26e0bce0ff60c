#include "projects/UnsavedChanges.h"

#include "model/IDs.h"
#include "model/interface/ControlKinds.h"

static bool isAtOrBelow (juce::ValueTree node, const juce::Identifier& type)
{
    for (; node.isValid(); node = node.getParent())
        if (node.hasType (type))
            return true;

    return false;
}

static bool isHousekeeping (const juce::Identifier& property)
{
    static const auto properties = []
    {
        std::set<juce::Identifier> all { IDs::selectedComp, IDs::activeLayerIndex, IDs::compIndex, IDs::componentValue,
                                         IDs::toggleState, IDs::suppressComponentValueCallback };

        for (const auto& kind : getControlKinds())
            all.insert (kind.indexProperty);

        return all;
    }();

    return properties.count (property) > 0 || property.toString().startsWith ("editor");
}

bool isUnsavedWork (const juce::ValueTree& changedNode, const juce::Identifier& property)
{
    if (isAtOrBelow (changedNode, IDs::INSTRUMENT))
        return true;

    // saving itself writes the pictures
    return isAtOrBelow (changedNode, IDs::GUI) && ! isAtOrBelow (changedNode, IDs::IMAGES) && ! isHousekeeping (property);
}

bool isUnsavedWork (const juce::ValueTree& parent, const juce::ValueTree& child)
{
    // looking at a preset's equaliser makes its state, with nothing in it but defaults
    if (isAtOrBelow (parent, IDs::INSTRUMENT))
        return ! child.hasType (IDs::visualEQState) && ! isAtOrBelow (parent, IDs::visualEQState);

    return isAtOrBelow (parent, IDs::GUI) && ! child.hasType (IDs::IMAGES) && ! isAtOrBelow (parent, IDs::IMAGES);
}
