#pragma once

#include "tests/support/Messages.h"

/** Everything of that type in the component, at any depth. */
template <typename Type>
std::vector<Type*> findAll (const juce::Component& parent)
{
    std::vector<Type*> found;

    for (auto* child : parent.getChildren())
    {
        if (auto* match = dynamic_cast<Type*> (child))
            found.push_back (match);

        for (auto* below : findAll<Type> (*child))
            found.push_back (below);
    }

    return found;
}

/** The first of them with this name, or with any. A test can't go on without it. */
template <typename Type>
Type& findChild (const juce::Component& parent, const juce::String& name = {})
{
    for (auto* child : findAll<Type> (parent))
        if (name.isEmpty() || child->getName() == name)
            return *child;

    throw std::runtime_error ("No such component: " + name.toStdString());
}

/** A button's name is its first text. */
inline void pressButton (const juce::Component& parent, const juce::String& name)
{
    findChild<juce::Button> (parent, name).triggerClick();
    runPendingMessages();
}

inline void typeInto (const juce::Component& parent, const juce::String& editorName, const juce::String& text)
{
    findChild<juce::TextEditor> (parent, editorName).setText (text);
    runPendingMessages();
}
