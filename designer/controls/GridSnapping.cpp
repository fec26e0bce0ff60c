#include "designer/controls/GridSnapping.h"
#include "model/IDs.h"

namespace
{
    struct Axis
    {
        int step, offset;
        bool snapsEnd;

        int snap (int coordinate) const    { return GUIDesignerUtilities::snapCoordinate (coordinate, step, offset); }

        int moveStart (int start, int length) const    { return snapsEnd ? snap (start + length) - length : snap (start); }

        void dragEdges (int& start, int& length, bool dragsStart, bool dragsEnd) const
        {
            const auto end = start + length;

            if (dragsStart)
            {
                start = juce::jmin (snap (start), end);
                length = end - start;
            }
            else if (dragsEnd)
            {
                length = juce::jmax (0, snap (end) - start);
            }
        }
    };

    struct Grid
    {
        explicit Grid (const juce::ValueTree& gui)
            : horizontal { juce::jmax (1, (int) gui.getProperty (IDs::editorGridW, 20)), gui[IDs::editorGridOffsetX],
                           gui[IDs::editorSnapToRight] },
              vertical { juce::jmax (1, (int) gui.getProperty (IDs::editorGridH, 20)), gui[IDs::editorGridOffsetY],
                         gui[IDs::editorSnapToBottom] }
        {
        }

        static bool isOn (const juce::ValueTree& gui)
        {
            return gui[IDs::editorSnapToGrid] && ! juce::ModifierKeys::currentModifiers.isAltDown();
        }

        const Axis horizontal, vertical;
    };
}

int GUIDesignerUtilities::snapCoordinate (int value, int step, int offset)
{
    return (int) std::nearbyint ((float) (value - offset) / (float) step) * step + offset;
}

juce::Rectangle<int> GUIDesignerUtilities::snapToGrid (juce::Rectangle<int> bounds, const juce::ValueTree& guiTree,
                                                       juce::ResizableBorderComponent::Zone zone)
{
    if (! Grid::isOn (guiTree))
        return bounds;

    const Grid grid (guiTree);

    if (zone.isDraggingWholeObject())
        return bounds.withPosition (grid.horizontal.moveStart (bounds.getX(), bounds.getWidth()),
                                    grid.vertical.moveStart (bounds.getY(), bounds.getHeight()));

    auto x = bounds.getX(), y = bounds.getY(), width = bounds.getWidth(), height = bounds.getHeight();
    grid.horizontal.dragEdges (x, width, zone.isDraggingLeftEdge(), zone.isDraggingRightEdge());
    grid.vertical.dragEdges (y, height, zone.isDraggingTopEdge(), zone.isDraggingBottomEdge());
    return { x, y, width, height };
}
