#include "model/interface/ControlBounds.h"

#include "model/IDs.h"
#include "model/interface/ControlKinds.h"

namespace
{
    int limitSize (const juce::var& size)    { return juce::jlimit (0, largestInterfaceSize, (int) size); }

    int limitPlace (const juce::var& coordinate)
    {
        constexpr int farthest = 100000; // sums of places and sizes must not overflow
        return juce::jlimit (-farthest, farthest, (int) coordinate);
    }

    bool staysInside (const juce::ValueTree& node)
    {
        const auto* kind = findControlKind (node);

        return kind != nullptr && kind->type != ControlType::label && kind->type != ControlType::drumPad
            && kind->type != ControlType::panelContainer && kind->type != ControlType::browser;
    }
}

juce::Rectangle<int> getInterfaceArea (const juce::ValueTree& gui)
{
    return { limitSize (gui[IDs::guiW]), limitSize (gui[IDs::guiH]) };
}

juce::Rectangle<int> getControlBounds (const juce::ValueTree& node)
{
    return { limitPlace (node[IDs::x]), limitPlace (node[IDs::y]),
             limitSize (node.getProperty (IDs::w, node[IDs::width])), limitSize (node.getProperty (IDs::h, node[IDs::height])) };
}

void keepInsideInterface (juce::ValueTree node, const juce::ValueTree& gui, juce::UndoManager* undoManager)
{
    const auto area = getInterfaceArea (gui), stored = getControlBounds (node);
    const auto inside = stored.constrainedWithin (area);

    if (area.isEmpty() || inside == stored || ! staysInside (node))
        return;

    node.setProperty (IDs::x, inside.getX(), undoManager)
        .setProperty (IDs::y, inside.getY(), undoManager)
        .setProperty (IDs::w, inside.getWidth(), undoManager)
        .setProperty (IDs::h, inside.getHeight(), undoManager);
}

void moveIntoInterface (std::vector<juce::ValueTree> nodes, const juce::ValueTree& gui)
{
    juce::Rectangle<int> all;

    for (const auto& node : nodes)
        if (staysInside (node))
            all = all.getUnion (getControlBounds (node));

    const auto area = getInterfaceArea (gui);

    if (all.isEmpty() || area.isEmpty())
        return;

    const auto delta = all.constrainedWithin (area).getPosition() - all.getPosition();

    for (auto& node : nodes)
    {
        const auto position = getControlBounds (node).getPosition() + delta;
        node.setProperty (IDs::x, position.x, nullptr).setProperty (IDs::y, position.y, nullptr);
    }
}
