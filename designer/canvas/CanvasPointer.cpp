#include "designer/canvas/CanvasPointer.h"
#include "designer/canvas/GUIView.h"
#include "services/RUndoManager.h"

namespace
{
    struct Arrow
    {
        int keyCode;
        juce::Point<int> direction;
    };

    /** Key codes are only known once the program runs. */
    std::array<Arrow, 4> getArrows()
    {
        return { { { juce::KeyPress::leftKey, { -1, 0 } }, { juce::KeyPress::rightKey, { 1, 0 } },
                   { juce::KeyPress::upKey, { 0, -1 } },   { juce::KeyPress::downKey, { 0, 1 } } } };
    }
}

void CanvasPointer::mouseDown (const juce::MouseEvent& event)
{
    lastPressPosition = event.getPosition();
    gesture = Gesture::none;
    canvas.grabKeyboardFocus();

    if (canvas.isTestModeOn() || event.mods.isMiddleButtonDown())
        return;

    if (event.mods.isPopupMenu())
    {
        if (selection.isEmpty() || selection.getShownNodes().empty())
            CanvasMenus::showAddMenu (canvas, lastPressPosition);
        else
            canvas.showSelectionContextMenu (event.getScreenPosition());

        return;
    }

    if (const auto nodes = selection.getEditableNodes();
        ! selection.isEmpty() && ! nodes.empty() && CanvasSelection::getArea (nodes).expanded (1).contains (lastPressPosition))
    {
        RUndoManager::newTransaction ("Move selection");
        movedBy = {};
        gesture = Gesture::moving;
        return;
    }

    selection.clear();
    gesture = Gesture::banding;
}

void CanvasPointer::mouseDrag (const juce::MouseEvent& event)
{
    if (canvas.isTestModeOn())
        return;

    if (gesture == Gesture::moving)
    {
        movedBy += canvas.dragControls (selection.getEditableNodes(), event.getOffsetFromDragStart() - movedBy);
    }
    else if (gesture == Gesture::banding)
    {
        const auto before = std::exchange (rubberBand, { event.getMouseDownPosition(), event.getPosition() });
        canvas.repaint (before.getUnion (rubberBand));
    }
}

void CanvasPointer::mouseUp (const juce::MouseEvent&)
{
    if (gesture == Gesture::banding && ! rubberBand.isEmpty())
        selection.selectWithin (rubberBand);

    gesture = Gesture::none;
    rubberBand = {};
    canvas.repaint();
}

//==============================================================================
bool CanvasPointer::keyPressed (const juce::KeyPress& key)
{
    if (canvas.isTestModeOn()) // nobody sees what is selected
        return false;

    const auto modifiers = key.getModifiers();

    if (modifiers == juce::ModifierKeys (juce::ModifierKeys::ctrlModifier))
        if (shortcutPressed (juce::CharacterFunctions::toLowerCase ((juce::juce_wchar) key.getKeyCode())))
            return true;

    if (key == juce::KeyPress (juce::KeyPress::deleteKey) || key == juce::KeyPress (juce::KeyPress::backspaceKey))
        return deletePressed();

    for (const auto& arrow : getArrows())
        if (key.isKeyCode (arrow.keyCode))
            return nudge (arrow.direction * (modifiers.isShiftDown() ? 10 : 1));

    return false;
}

/** With Control alone. */
bool CanvasPointer::shortcutPressed (juce::juce_wchar key)
{
    if (key == 'c')
        canvas.copySelectedComponents();
    else if (key == 'v')
        paste();
    else if (key == 'd' && ! selection.getNodes().empty())
        canvas.duplicateSelectedComponents();
    else
        return false;

    return true;
}

void CanvasPointer::paste()    { canvas.pasteComponents (lastPressPosition.x, lastPressPosition.y); }

bool CanvasPointer::deletePressed()
{
    if (selection.getEditableNodes().empty())
        return false;

    selection.remove (selection.isEmpty() ? "Delete Component" : "Delete Multiple Components");
    return true;
}

bool CanvasPointer::nudge (juce::Point<int> step)
{
    const auto nodes = selection.getEditableNodes();

    if (nodes.empty())
        return false;

    RUndoManager::newTransaction (selection.isEmpty() ? "Nudge component" : "Nudge selection");
    canvas.dragControls (nodes, step);
    return true;
}
