/*
 * Carries out arranging actions on the selected controls of a canvas. Alignments and distributions
 * reduce each control to a start and a length along one axis, work out new starts, and then move
 * the controls by the difference. Stacking actions go to restack() instead.
 */
#include "designer/tools/arranging/AlignmentActions.h"

#include "designer/canvas/GUIView.h"
#include "designer/tools/arranging/Restacking.h"
#include "widgets/rows/UndoStep.h"

namespace
{
    using Action = AlignmentToolbar;

    /** A selected control, seen along the one axis that the action changes. */
    struct SelectedItem
    {
        juce::ValueTree node;
        int start, length;
    };

    using Items = std::vector<SelectedItem>;

    /** Puts the starts, middles or ends of all items where the first one has its own. */
    void align (Items& items, Action::ActionType action)
    {
        const auto toMiddle = action == Action::alignCenterHorizontally || action == Action::alignCenterVertically;
        const auto toEnd = action == Action::alignRight || action == Action::alignBottom;

        const auto getOffset = [=] (const SelectedItem& item) { return toMiddle ? item.length / 2 : toEnd ? item.length : 0; };
        // Taken before the loop changes the first item. With a first item at 10 of length 40 the
        // middle is 30, so an item of length 21 starts at 30 - 10 = 20.
        const auto line = items.front().start + getOffset (items.front());

        for (auto& item : items)
            item.start = line - getOffset (item);
    }

    void distribute (Items& items)
    {
        if (items.size() < 3)
            return;

        // Order now follows position, not selection; equal starts keep their selection order.
        std::stable_sort (items.begin(), items.end(), [] (const auto& a, const auto& b) { return a.start < b.start; });

        const auto first = items.front().start;
        auto freeSpace = items.back().start + items.back().length - first;

        for (const auto& item : items)
            freeSpace -= item.length;

        // Starts 0, 30, 100 with lengths 10, 20, 30 span 130 and leave 70 free: the gap is 35 and
        // the middle item goes to 45. When the lengths exceed the span the gap is 0 and the items
        // are set end to end.
        const auto gap = juce::jmax (0, freeSpace) / (double) (items.size() - 1);
        int lengthBefore = 0;

        for (size_t i = 0; i < items.size(); ++i) // each from the first: rounded gaps would add up and move the last
        {
            items[i].start = first + lengthBefore + (int) std::lround (gap * (double) i);
            lengthBefore += items[i].length;
        }
    }

    /** A container takes its members along, selected ones too, so those are put in place after it. */
    void moveInPlace (GUIView& canvas, Items items, bool isHorizontal)
    {
        const auto isContainer = [] (const SelectedItem& item)
        {
            const auto type = findControlKind (item.node)->type;
            return type == ControlType::panelContainer || type == ControlType::tabbedContainer;
        };

        const auto move = [&] (const SelectedItem& item)
        {
            // Reads the position stored at this moment, so a shift already caused by a moved
            // container is made up for.
            if (const auto distance = item.start - (int) item.node[isHorizontal ? IDs::x : IDs::y]; distance != 0)
                canvas.moveControls ({ item.node }, isHorizontal ? juce::Point (distance, 0) : juce::Point (0, distance));
        };

        const auto others = std::stable_partition (items.begin(), items.end(), isContainer);

        // An inner container moved before its outer one is carried off again, and the next round
        // puts it back. As many rounds as containers are enough for any nesting.
        for (auto round = items.begin(); round != others; ++round) // each round settles one more level of containers in containers
            std::for_each (items.begin(), others, move);

        std::for_each (others, items.end(), move);
    }

    void arrange (GUIView& canvas, const std::vector<juce::ValueTree>& nodes, Action::ActionType action)
    {
        // These comparisons depend on the order of the enum: horizontal alignments, vertical ones,
        // then distributions.
        const auto isHorizontal = action <= Action::alignRight || action == Action::distributeHorizontally;
        Items items;

        for (const auto& node : nodes)
        {
            const auto bounds = DesignFrame::getStoredBounds (node);
            items.push_back ({ node, isHorizontal ? bounds.getX() : bounds.getY(), isHorizontal ? bounds.getWidth() : bounds.getHeight() });
        }

        if (action <= Action::alignBottom)
            align (items, action);
        else
            distribute (items);

        moveInPlace (canvas, std::move (items), isHorizontal);
    }
}

void applyAlignmentAction (GUIView& canvas, AlignmentToolbar::ActionType action)
{
    // Handled before the checks below, so it opens no undo step here.
    if (action == Action::saveAsTemplate)
    {
        canvas.saveSelectionAsTemplate();
        return;
    }

    const auto nodes = canvas.getEditableSelection();

    if (nodes.empty() || canvas.isTestModeOn())
        return;

    const UndoStep step (Action::getActionName (action));
    // Destroyed before the step, as locals go in reverse order, so the pause ends while the undo
    // step is still open.
    const auto pause = canvas.pauseRefresh();

    if (action <= Action::distributeVertically)
        arrange (canvas, nodes, action);
    else
        restack (canvas.getGUIState(), nodes,
                 action == Action::bringToFront || action == Action::bringForward ? Towards::front : Towards::back,
                 action == Action::bringToFront || action == Action::sendToBack ? Distance::allTheWay : Distance::oneLayer);
}
