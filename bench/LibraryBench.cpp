#include "app/MainComponent.h"
#include "bench/Bench.h"
#include "library/browsers/presets/AppPresetBrowser.h"
#include "library/templates/NewProjects.h"
#include "model/instrument/DefaultTrees.h"

namespace
{
    void paint (juce::Component& component)
    {
        const juce::Image screen { juce::Image::RGB, component.getWidth(), component.getHeight(), false };
        juce::Graphics g { screen };
        component.paintEntireComponent (g, true);
    }

    /** From File, New on the home page until the designer is painted. */
    double startNewProject()
    {
        juce::DocumentWindow window { "Vantrel", juce::Colours::black, juce::DocumentWindow::allButtons };
        MainComponent main { createGreenDefaultAppState(), window };
        window.setContentNonOwned (&main, true);

        return Benchmark::milliseconds (1, [&main]
        {
            main.newProject();

            while (! main.getDesigner().isVisible())
                juce::MessageManager::getInstance()->runDispatchLoopUntil (1);

            paint (main);
        });
    }

    /** One keystroke in the search of a folder of 1,000 presets, painted. */
    double filterPresets()
    {
        auto project = createBlankAppState();
        auto instrument = project.getChildWithName (IDs::INSTRUMENT);

        for (int i = 1; i < 1000; ++i)
            instrument.appendChild (createPresetState ("Sound " + juce::String (i))
                                        .setProperty (IDs::presetTags, "warm, wide, set " + juce::String (i % 40), nullptr), nullptr);

        InstrumentParameters model { instrument };
        AppPresetBrowser browser { model, {} };
        browser.setSize (760, 620);

        auto& searchBox = dynamic_cast<juce::TextEditor&> (*browser.getChildComponent (0));
        int keystroke = 0;

        return Benchmark::milliseconds (20, [&]
        {
            searchBox.setText (juce::String ("set 12").substring (0, 1 + keystroke++ % 6), false);
            searchBox.onTextChange();
            paint (browser);
        });
    }

    Benchmark newProject { "library/new-project", "ms", startNewProject };
    Benchmark filter { "library/filter-1000", "ms", filterPresets };
}
