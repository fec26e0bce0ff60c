#include "designer/controls/GridSnapping.h"
#include "model/IDs.h"

int GUIDesignerUtilities::snapCoordinate (int value, int step, int offset)
{
    return (int) std::nearbyint ((float) (value - offset) / (float) step) * step + offset;
}

juce::Rectangle<int> GUIDesignerUtilities::snapToGrid (juce::Rectangle<int> bounds, const juce::ValueTree& guiTree, bool isMove)
{
    if (! guiTree[IDs::editorSnapToGrid] || juce::ModifierKeys::currentModifiers.isAltDown())
        return bounds;

    struct Axis { int step, offset; bool snapEnd; };

    const Axis horizontal { juce::jmax (1, (int) guiTree.getProperty (IDs::editorGridW, 20)), guiTree[IDs::editorGridOffsetX], guiTree[IDs::editorSnapToRight] };
    const Axis vertical   { juce::jmax (1, (int) guiTree.getProperty (IDs::editorGridH, 20)), guiTree[IDs::editorGridOffsetY], guiTree[IDs::editorSnapToBottom] };

    const auto snapStart = [isMove] (const Axis& axis, int start, int length)
    {
        if (isMove && axis.snapEnd)
            return snapCoordinate (start + length, axis.step, axis.offset) - length;

        return snapCoordinate (start, axis.step, axis.offset);
    };

    const auto snapLength = [isMove] (const Axis& axis, int length)    { return isMove ? length : snapCoordinate (length, axis.step, 0); };

    return { snapStart (horizontal, bounds.getX(), bounds.getWidth()), snapStart (vertical, bounds.getY(), bounds.getHeight()),
             snapLength (horizontal, bounds.getWidth()), snapLength (vertical, bounds.getHeight()) };
}
