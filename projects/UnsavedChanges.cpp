#include "projects/UnsavedChanges.h"

#include "model/IDs.h"
#include "model/interface/ControlKinds.h"
#include "services/AutomaticChange.h"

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
                                         IDs::suppressComponentValueCallback };

        for (const auto& kind : getControlKinds())
            all.insert (kind.indexProperty);

        return all;
    }();

    return properties.count (property) > 0 || property.toString().startsWith ("editor");
}

bool isUnsavedWork (const juce::ValueTree& changedNode, const juce::Identifier& property)
{
    // saving itself writes the pictures, and that the project is public
    if (AutomaticChange::isUnderway() || isAtOrBelow (changedNode, IDs::IMAGES) || property == IDs::projectIsPublic)
        return false;

    return ! (isAtOrBelow (changedNode, IDs::GUI) && isHousekeeping (property));
}

bool isUnsavedWork (const juce::ValueTree& parent, const juce::ValueTree& child)
{
    return ! AutomaticChange::isUnderway() && ! child.hasType (IDs::IMAGES) && ! isAtOrBelow (parent, IDs::IMAGES);
}
