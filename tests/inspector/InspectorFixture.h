#pragma once

#include "designer/inspector/UIEditor.h"
#include "services/RUndoManager.h"
#include "tests/support/CanvasFixture.h"
#include "tests/support/RowUser.h"
#include "tests/support/ScopedHome.h"
#include "widgets/rows/PropertyRow.h"

/** A canvas with its inspector. */
struct InspectorFixture : CanvasFixture
{
    InspectorFixture()
    {
        inspector.setSize (400, 800);
        inspector.setVisible (true);
        inspector.addToDesktop (juce::ComponentPeer::windowIsTemporary); // its editors want the keyboard
    }

    juce::ValueTree select (const juce::ValueTree& control)
    {
        canvas.selectComponent (control[IDs::compIndex], false);
        inspector.updateProperties();
        return control;
    }

    /** No undo step is left of it. */
    juce::ValueTree addAndSelect (NewControl kind)
    {
        const auto control = canvas.createControl (kind, 100, 100);
        history.clearUndoHistory();
        return select (control);
    }

    /** The first of that label in the lowest section: the control's rows come before the interface's. */
    template <typename Row = PropertyRow>
    Row& row (const juce::String& label)    { return findChild<Row> (inspector, label); }

    juce::UndoManager& history = *RUndoManager::get();
    UIEditor inspector { canvas };
};
