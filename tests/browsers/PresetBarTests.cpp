/*
 * Checks that every view of an instrument's presets tells the same story: two bars, the preset
 * browser and a drop-down on the canvas. testViewsAgree() walks through a table in which each step
 * starts from what the one before left, so steps can't be moved or dropped without changing the
 * lines after them. Brackets in the expected texts mark the selected preset. testEdges() looks at
 * a bar by itself, up to its deletion in the middle of a question.
 */
#include "library/browsers/presets/PresetManager.h"
#include "services/RUndoManager.h"
#include "tests/browsers/PresetUser.h"
#include "tests/support/CanvasFixture.h"

using namespace PresetUser;

struct PresetBarTests final : juce::UnitTest
{
    PresetBarTests() : UnitTest ("Preset bar", "browsers") {}

    void runTest() override
    {
        testViewsAgree();
        testEdges();
    }

    void testViewsAgree()
    {
        beginTest ("two bars, the browser and a drop-down on the canvas agree after every step");

        CanvasFixture f;
        PresetManager bar (f.instrument), otherBar (f.instrument);
        AppPresetBrowser browser (f.instrument, {});
        const auto dropDown = f.canvas.createDropDown (10, 10);

        const auto add = [] (PresetManager& where, const char* presetName)
        {
            press (where, "Add Preset");
            answer ("Add Preset", { presetName });
        };
        // The texts fill the dialog's fields in order: name, category, folder and tags.
        const auto edit = [&] (const char* preset, juce::StringArray texts)    { doubleClick (browser, preset); answer ("Save", texts); };
        const auto pick = [] (juce::Component& parent, int index)    { find<juce::ComboBox> (parent).setSelectedItemIndex (index); };

        // inBrowser is set only where the browser should list something other than the bars do,
        // because it shows one category and folder at a time; null means the same text for all.
        struct Step { std::function<void()> take; const char* listed; const char* inBrowser = nullptr; };

        // Move Down with Pad already last changes nothing. The edit files Pad elsewhere under the
        // name Air, so the bars still list it while the browser, which stays with the selected
        // Bass, drops it. Once Pad is picked, the browser goes to its category and lists it alone.
        const Step steps[]
        {
            { [&] { add (bar, "Bass"); },                                  "Default Preset, [Bass]" },
            { [&] { add (otherBar, "Pad"); },                              "Default Preset, Bass, [Pad]" },
            { [&] { press (bar, "Add Preset"); answer ("Cancel"); },       "Default Preset, Bass, [Pad]" },
            { [&] { press (bar, "Move Down"); },                           "Default Preset, Bass, [Pad]" },
            { [&] { press (bar, "Move Up"); },                             "Default Preset, [Pad], Bass" },
            { [&] { pick (otherBar, 0); },                                 "[Default Preset], Pad, Bass" },
            { [&] { pick (*f.canvas.findControl (dropDown), 2); },         "Default Preset, Pad, [Bass]" },
            { [&] { edit ("Pad", { "Air", "Pads", "Soft", "warm" }); },    "Default Preset, Air, [Bass]", "Default Preset, [Bass]" },
            { [&] { RUndoManager::undoLast(); },                           "Default Preset, Pad, [Bass]", "Default Preset, [Bass]" },
            { [&] { pick (bar, 1); },                                      "Default Preset, [Pad], Bass", "[Pad]" },
            { [&] { press (bar, "Remove Preset"); answer ("Remove Preset"); }, "Default Preset, [Bass]" },
            { [&] { RUndoManager::undoLast(); },                           "Default Preset, [Bass]" } // back to a third one, which is gone
        };

        for (const auto& step : steps)
        {
            step.take();
            // Views may refresh by message, so a comparison before this could still see the old
            // list.
            runPendingMessages();

            // The control is looked up at each step, so the test doesn't depend on the canvas
            // keeping the same one.
            for (auto* view : std::initializer_list<juce::Component*> { &bar, &otherBar, f.canvas.findControl (dropDown) })
                expectEquals (describe (find<juce::ComboBox> (*view)), juce::String (step.listed));

            expectEquals (describe (browser, "Presets"), juce::String (step.inBrowser != nullptr ? step.inBrowser : step.listed));
        }
    }

    void testEdges()
    {
        beginTest ("the buttons share the lowest third");

        CanvasFixture f;
        // Held by pointer so that the last part can delete it while its alert is being answered.
        auto bar = std::make_unique<PresetManager> (f.instrument);
        bar->setSize (460, 75);

        // A third of 75 is 25, so the row starts at 50, and a margin of 2 leaves 52 and a height
        // of 21. A quarter of 460 is 115, which gives a width of 111 and steps of 115 from 2: 117,
        // 232, 347.
        for (const auto& [text, x] : { std::pair ("Add Preset", 2), std::pair ("Remove Preset", 117),
                                       std::pair ("Move Down", 232), std::pair ("Move Up", 347) })
            expect (find<juce::Button> (*bar, text).getBounds() == juce::Rectangle (x, 52, 111, 21), text);

        beginTest ("the only preset stays, and one without a name is listed");

        // With one preset left the bar must not even ask.
        press (*bar, "Remove Preset");
        expect (getAlert() == nullptr);
        press (*bar, "Add Preset");
        answer ("Add Preset", { "" });
        // A combo box accepts no empty item text, so the nameless preset appears as a single
        // space.
        expectEquals (describe (find<juce::ComboBox> (*bar)), juce::String ("Default Preset, [ ]"));

        beginTest ("an answer that comes as the bar goes changes nothing");

        press (*bar, "Remove Preset");
        // This only posts the result. The callback comes with the pending messages, when the bar
        // has already gone, and both presets must still be there.
        getAlert()->exitModalState (1);
        bar.reset();
        runPendingMessages();
        expectEquals (f.instrument.getNumPresets(), 2);
    }
};

static PresetBarTests presetBarTests;
