#include "model/instrument/Slots.h"

#include "model/IDs.h"

static std::vector<std::pair<juce::ValueTree, int>> listSlots (const juce::ValueTree& parent, const juce::Identifier& type)
{
    std::vector<std::pair<juce::ValueTree, int>> all;
    std::set<int> taken;

    for (const auto& child : parent)
    {
        if (! child.hasType (type))
            continue;

        const int stored = child[IDs::slot];
        all.emplace_back (child, stored > 0 && taken.insert (stored).second ? stored : 0);
    }

    int next = 1;

    for (auto& [node, slot] : all)
    {
        if (slot > 0)
            continue;

        while (taken.count (next) > 0)
            ++next;

        slot = next++;
    }

    return all;
}

int Slots::get (const juce::ValueTree& wanted)
{
    for (const auto& [node, slot] : listSlots (wanted.getParent(), wanted.getType()))
        if (node == wanted)
            return slot;

    return 0;
}

juce::ValueTree Slots::find (const juce::ValueTree& parent, const juce::Identifier& type, int wanted)
{
    for (const auto& [node, slot] : listSlots (parent, type))
        if (slot == wanted)
            return node;

    return {};
}

void Slots::store (const juce::ValueTree& parent)
{
    for (const auto& type : { IDs::LAYER, IDs::OSC, IDs::LFO, IDs::ARP })
        for (auto& [node, slot] : listSlots (parent, type))
            node.setProperty (IDs::slot, slot, nullptr);
}

juce::ValueTree Slots::take (const juce::ValueTree& parent, juce::ValueTree newNode)
{
    store (parent);
    std::set<int> taken;

    for (const auto& [node, slot] : listSlots (parent, newNode.getType()))
        taken.insert (slot);

    int free = 1;

    while (taken.count (free) > 0)
        ++free;

    return newNode.setProperty (IDs::slot, free, nullptr);
}
