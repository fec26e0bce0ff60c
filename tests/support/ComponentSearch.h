#pragma once

/** The first component of this type at or below root, depth first, for which the test holds; null when there is none. */
template <typename Type>
Type* findComponent (juce::Component& root, const std::function<bool (Type&)>& matches = [] (Type&) { return true; })
{
    if (auto* candidate = dynamic_cast<Type*> (&root); candidate != nullptr && matches (*candidate))
        return candidate;

    for (auto* child : root.getChildren())
        if (auto* found = findComponent<Type> (*child, matches))
            return found;

    return nullptr;
}

inline juce::Button* findButton (juce::Component& root, const juce::String& text)
{
    return findComponent<juce::Button> (root, [&text] (auto& button) { return button.getButtonText() == text; });
}

inline bool showsLabel (juce::Component& root, const juce::String& text)
{
    return findComponent<juce::Label> (root, [&text] (auto& label) { return label.getText() == text; }) != nullptr;
}
