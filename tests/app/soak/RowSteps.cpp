/*
 * Sends a random user over property rows, the canvas and the side panels. Most steps go through
 * editRows(), which brings up a page and picks a row afresh for each gesture; inspectControl()
 * first selects a control, so that there is something to inspect. The steps for the canvas and the
 * left panel don't change the page, so they meet whatever the step before left open.
 */
#include "model/IDs.h"
#include "tests/app/soak/SoakSession.h"
#include "tests/support/Children.h"

/** A few rows in a row; each may have the panel made anew. */
static void editRows (SoakSession& s, AppNavigation::Page page)
{
    s.show (page);
    runPendingMessages();

    if (s.user.oneIn (4))
        s.user.press (s.pages.rightDockPanel.get(), "Expand All");

    for (int i = 1 + s.user.pick (5); i > 0; --i)
    {
        // Found again each time round, since the last gesture may have deleted rows that a kept
        // pointer would still name.
        auto rows = findAll<juce::PropertyComponent> (*s.pages.rightDockPanel);
        std::erase_if (rows, [] (const auto* row) { return ! row->isShowing(); });

        // Even with rows at hand, one round in six goes to the panel as a whole, so that its other
        // parts get a turn.
        if (rows.empty() || s.user.oneIn (6))
        {
            s.user.useAnythingIn (s.pages.rightDockPanel.get());
            continue;
        }

        auto* row = s.user.pickOf (rows);
        // Noted before the gesture, because the row may be gone after it.
        s.user.note ("  row " + row->getName().quoted());
        s.user.useAnythingIn (row);
    }
}

static void inspectControl (SoakSession& s)
{
    s.show (AppNavigation::guiDesignerPage);
    s.pages.rightDockPanel->showTab (RightDockPanel::uiEditorTab);
    auto& canvas = s.main.getDesigner().getCanvas();

    const auto kind = (NewControl) s.user.pick ((int) NewControl::numKinds);
    // Adds a control only while there are fewer than 60 nodes, and then half the time, so that a
    // long run doesn't crowd the canvas.
    const auto node = canvas.getControlNodes().size() < 60 && s.user.oneIn (2)
                        ? canvas.createControl (kind, s.user.pick (600), s.user.pick (400))
                        : s.user.pickOf (canvas.getControlNodes());

    canvas.selectComponent (node[IDs::compIndex], s.user.oneIn (6));
    editRows (s, AppNavigation::guiDesignerPage);
}

SoakSteps getRowSteps()
{
    return {
        { "rows of a control", 10, inspectControl },
        { "rows of the inspector", 4, [] (auto& s) { editRows (s, AppNavigation::guiDesignerPage); } },
        { "rows of the effects", 8, [] (auto& s) { editRows (s, AppNavigation::fxEditorPage); } },
        { "rows of the synth", 6, [] (auto& s) { editRows (s, AppNavigation::synthEditorPage); } },
        { "rows of the samples", 8, [] (auto& s) { editRows (s, AppNavigation::sampleEditorPage); } },
        { "the canvas", 6, [] (auto& s) { s.user.useAnythingIn (&s.main.getDesigner()); } },
        { "the left panel", 4, [] (auto& s) { s.user.useAnythingIn (s.pages.assetBrowser.get()); } },
        { "the layers of the interface", 2, [] (auto& s)
        {
            s.show (AppNavigation::guiDesignerPage);
            s.pages.rightDockPanel->showTab (RightDockPanel::layersTab);

            for (int i = 0; i < 3; ++i)
                s.user.useAnythingIn (s.pages.layerManager.get());
        } }
    };
}
