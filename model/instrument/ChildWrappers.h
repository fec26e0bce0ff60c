#pragma once

#include <juce_data_structures/juce_data_structures.h>

/** Owns one Wrapper for each child node of one type, in the order of the nodes.
    A Wrapper has a `const juce::ValueTree&` getNode().

    Listeners are told about a change by follow(), which compares with the tree instead of trusting the order of the
    tree's own messages: when a listener answers one edit with another, the later message can arrive first.
*/
template <typename Wrapper>
class ChildWrappers
{
public:
    explicit ChildWrappers (const juce::Identifier& childType) : type (childType) {}

    int size() const noexcept    { return (int) wrappers.size(); }

    Wrapper* operator[] (int index) const noexcept
    {
        return juce::isPositiveAndBelow (index, size()) ? wrappers[(size_t) index].get() : nullptr;
    }

    std::vector<Wrapper*> getAll() const
    {
        std::vector<Wrapper*> all;

        for (const auto& wrapper : wrappers)
            all.push_back (wrapper.get());

        return all;
    }

    int indexOf (const juce::ValueTree& node) const
    {
        for (int i = size(); --i >= 0;) // most come and go at the end
            if (wrappers[(size_t) i]->getNode() == node)
                return i;

        return -1;
    }

    using Wrappers = std::vector<std::unique_ptr<Wrapper>>;

    /** Starts afresh and tells nobody. Gives back the former wrappers: listeners that hold pointers must hear first. */
    Wrappers rebuild (const juce::ValueTree& parent)
    {
        Wrappers fresh;

        for (const auto& child : parent)
            if (child.hasType (type))
                fresh.push_back (std::make_unique<Wrapper> (child));

        return std::exchange (wrappers, std::move (fresh));
    }

    /** Catches up with the nodes, one difference at a time, and reports each:
        removed (int index, Wrapper&), while the wrapper is out of the list but still alive; reordered(); added (int index). */
    template <typename Removed, typename Reordered, typename Added>
    void follow (const juce::ValueTree& parent, Removed&& removed, Reordered&& reordered, Added&& added)
    {
        while (followOne (parent, removed, reordered, added)) {} // the list may have changed under each report
    }

    /** The same after one node came or went, without comparing all the others: thousands of samples come and go at once. */
    template <typename Removed, typename Reordered, typename Added>
    void follow (const juce::ValueTree& parent, const juce::ValueTree& changed, Removed&& removed, Reordered&& reordered, Added&& added)
    {
        if (changed.getParent() != parent)
        {
            if (const auto index = indexOf (changed); index >= 0)
                return remove (index, removed);
        }
        else if (const auto index = indexOf (changed.getSibling (-1)) + 1; index > 0 && (index == size() || indexOf (changed) < 0))
        {
            return insert (index, changed, added);
        }

        follow (parent, removed, reordered, added);
    }

private:
    template <typename Removed>
    void remove (int index, Removed& removed)
    {
        const auto gone = std::move (wrappers[(size_t) index]);
        wrappers.erase (wrappers.begin() + index);
        removed (index, *gone);
    }

    template <typename Added>
    void insert (int index, const juce::ValueTree& node, Added& added)
    {
        wrappers.insert (wrappers.begin() + index, std::make_unique<Wrapper> (node));
        added (index);
    }

    template <typename Removed, typename Reordered, typename Added>
    bool followOne (const juce::ValueTree& parent, Removed& removed, Reordered& reordered, Added& added)
    {
        for (size_t i = 0; i < wrappers.size(); ++i)
        {
            if (wrappers[i]->getNode().getParent() != parent)
            {
                remove ((int) i, removed);
                return true;
            }
        }

        size_t position = 0;

        for (const auto& child : parent)
        {
            if (! child.hasType (type))
                continue;

            if (position >= wrappers.size() || wrappers[position]->getNode() != child)
            {
                if (indexOf (child) >= 0)
                {
                    sortLike (parent);
                    reordered();
                    return true;
                }

                insert ((int) position, child, added);
                return true;
            }

            ++position;
        }

        return false;
    }

    void sortLike (const juce::ValueTree& parent)
    {
        std::vector<std::pair<int, std::unique_ptr<Wrapper>>> placed;

        for (auto& wrapper : wrappers)
            placed.emplace_back (parent.indexOf (wrapper->getNode()), std::move (wrapper));

        std::sort (placed.begin(), placed.end());
        std::transform (placed.begin(), placed.end(), wrappers.begin(), [] (auto& item) { return std::move (item.second); });
    }

    const juce::Identifier type;
    Wrappers wrappers;
};
