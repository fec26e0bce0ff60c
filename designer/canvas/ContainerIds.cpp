#include "designer/canvas/ContainerIds.h"
#include "model/IDs.h"
#include "model/interface/ControlKinds.h"
#include "model/interface/InterfaceVisibility.h"

/** By which members name the control; none when it is no container. */
static juce::StringArray getContainerIds (const juce::ValueTree& control)
{
    juce::StringArray ids;

    if (const auto* kind = findControlKind (control); kind != nullptr && kind->type == ControlType::panelContainer)
        ids.add (control[IDs::panelId]);

    for (const auto& tab : control.getChildWithName (IDs::TABS))
        ids.add (InterfaceVisibility::getTabId (tab));

    ids.removeEmptyStrings();
    return ids;
}

void renewContainerIds (const std::vector<juce::ValueTree>& copies, const juce::ValueTree& gui)
{
    std::map<juce::String, juce::String> newIds;
    juce::StringArray existingIds;

    for (const auto& copy : copies)
        for (const auto& id : getContainerIds (copy))
            newIds.try_emplace (id, juce::Uuid().toString());

    for (const auto& control : gui)
        existingIds.addArray (getContainerIds (control));

    const auto renew = [&newIds] (juce::ValueTree node, const juce::Identifier& property, const juce::String& id)
    {
        const auto found = newIds.find (id);

        if (found != newIds.end())
            node.setProperty (property, found->second, nullptr);

        return found != newIds.end();
    };

    for (auto copy : copies)
    {
        renew (copy, IDs::panelId, copy[IDs::panelId]); // a panel's own, or that of the panel which a button opens

        for (const auto& tab : copy.getChildWithName (IDs::TABS))
            renew (tab, IDs::tabId, InterfaceVisibility::getTabId (tab));

        for (const auto& membership : { IDs::parentPanelId, IDs::parentTabId })
            if (const auto id = copy[membership].toString(); ! renew (copy, membership, id) && ! existingIds.contains (id))
                copy.removeProperty (membership, nullptr);
    }
}

std::vector<int> findContainersWithin (const std::vector<juce::ValueTree>& controls)
{
    std::map<juce::String, int> owners;
    std::vector<int> containers;

    for (size_t i = 0; i < controls.size(); ++i)
        for (const auto& id : getContainerIds (controls[i]))
            owners.try_emplace (id, (int) i);

    for (const auto& control : controls)
    {
        auto found = owners.find (control[IDs::parentPanelId].toString());

        if (found == owners.end())
            found = owners.find (control[IDs::parentTabId].toString());

        containers.push_back (found != owners.end() ? found->second : -1);
    }

    return containers;
}
