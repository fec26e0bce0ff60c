/*
 * Adds, deletes and edits synth layers and modules as a random user would. The steps reach the
 * layer browser through showLayers(), which brings its page up and lets pending messages run; its
 * result should be asked for again after each gesture, not kept.
 */
#include "tests/app/soak/SoakSession.h"
#include "tests/support/Children.h"

static LayerBrowser* showLayers (SoakSession& s)
{
    s.show (AppNavigation::synthEditorPage);
    runPendingMessages();
    return &s.pages.synthEditor->layerBrowser;
}

static void addModule (SoakSession& s)
{
    if (findAll<LayerItem> (*showLayers (s)).empty())
        s.user.press (showLayers (s), "+ Add Layer");

    // Asking for the browser again lets messages run, so a layer added just above can show its
    // buttons before the press.
    s.user.press (showLayers (s), "Add *");
}

static void editModule (SoakSession& s)
{
    for (int i = 1 + s.user.pick (5); i > 0; --i)
        s.user.useAnythingIn (s.user.pickOf (findAll<ModuleSection> (*showLayers (s))));
}

SoakSteps getSynthSteps()
{
    return {
        { "add a synth layer", 2, [] (auto& s) { s.user.press (showLayers (s), "+ Add Layer"); } },
        { "delete a synth layer", 1, [] (auto& s) { s.user.press (showLayers (s), "Delete"); } },
        { "add a module", 6, addModule },
        { "delete a module", 2, [] (auto& s) { s.user.press (showLayers (s), "X"); } },
        { "rows of a module", 7, editModule },
        { "the column of synth layers", 2, [] (auto& s) { s.user.useAnythingIn (showLayers (s)); } }
    };
}
