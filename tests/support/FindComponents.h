#pragma once

/** All components of this type below the parent, at any depth, in the order in which they were added. */
template <typename Type>
std::vector<Type*> findAll (juce::Component& parent)
{
    std::vector<Type*> all;

    for (auto* child : parent.getChildren())
    {
        if (auto* found = dynamic_cast<Type*> (child))
            all.push_back (found);

        const auto below = findAll<Type> (*child);
        all.insert (all.end(), below.begin(), below.end());
    }

    return all;
}

/** The first of them, or the first with this name; null when there is none. A text button's name is its first text. */
template <typename Type>
Type* findChild (juce::Component& parent, const juce::String& name = {})
{
    for (auto* found : findAll<Type> (parent))
        if (name.isEmpty() || found->getName() == name)
            return found;

    return nullptr;
}
