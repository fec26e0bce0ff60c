#include "designer/canvas/CanvasClipboard.h"
#include "designer/canvas/GUIView.h"
#include "services/RUndoManager.h"

void CanvasClipboard::copySelection()
{
    copied.clear();

    for (const auto compIndex : canvas.getValidSelectedCompIndices())
        copied.push_back (canvas.getComponentStateByCompIndex (compIndex).createCopy());
}

void CanvasClipboard::paste (int x, int y)
{
    if (copied.empty())
        return;

    const auto getSmallest = [this] (const juce::Identifier& property)
    {
        int smallest = copied.front()[property];

        for (const auto& node : copied)
            smallest = juce::jmin (smallest, (int) node[property]);

        return smallest;
    };

    const auto delta = juce::Point<int> (x, y) - juce::Point<int> (getSmallest (IDs::x), getSmallest (IDs::y));
    RUndoManager::newTransaction ("Paste components");

    for (const auto& node : copied)
    {
        auto copy = node.createCopy();
        copy.setProperty (IDs::x, (int) node[IDs::x] + delta.x, nullptr);
        copy.setProperty (IDs::y, (int) node[IDs::y] + delta.y, nullptr);

        if (findControlKind (node)->type == ControlType::panelContainer)
            copy.setProperty (IDs::panelId, juce::Uuid().toString(), nullptr);

        canvas.addControlCopy (copy);
    }

    canvas.controlsAdded();
}
