#include "library/browsers/presets/AppPresetBrowser.h"
#include "tests/app/soak/SoakSession.h"
#include "tests/support/Children.h"

static PresetManager* showBar (SoakSession& s)
{
    if (s.user.oneIn (2))
    {
        s.show (AppNavigation::sampleEditorPage);
        return &s.pages.mappingEditor->presetManager;
    }

    s.show (AppNavigation::guiDesignerPage);
    s.pages.rightDockPanel->showTab (RightDockPanel::uiEditorTab);
    return s.pages.presetManager.get();
}

/** The control on the canvas, which takes the mouse while the interface is being tested. */
static void useBrowser (SoakSession& s)
{
    const auto setTesting = [&s] (bool isOn)
    {
        s.pages.navigation->setTestOn (isOn);
        s.pages.navigation->onTestToggled (isOn);
    };

    s.show (AppNavigation::guiDesignerPage);

    if (findAll<AppPresetBrowser> (s.main.getDesigner()).empty())
        s.main.getDesigner().getCanvas().createPresetBrowser (10, 10);

    setTesting (true);
    runPendingMessages();

    for (int i = 2 + s.user.pick (6); i > 0; --i)
    {
        auto* browser = s.user.pickOf (findAll<AppPresetBrowser> (s.main.getDesigner()));

        if (s.user.oneIn (3))
            s.user.press (browser, "*");
        else
            s.user.useAnythingIn (browser);
    }

    setTesting (false);
}

SoakSteps getPresetSteps()
{
    return {
        { "a button of the preset bar", 6, [] (auto& s) { s.user.press (showBar (s), "*"); } },
        { "the list of presets", 4, [] (auto& s) { s.user.useAnythingIn (&findChild<juce::ComboBox> (*showBar (s))); } },
        { "the preset browser", 3, useBrowser }
    };
}
