#pragma once

#include "editors/effects/FXEditorPanel.h"
#include "editors/synth/SynthEditor.h"
#include "editors/synth/SynthEditorPanel.h"
#include "services/RUndoManager.h"
#include "tests/support/Children.h"
#include "tests/support/ScopedHome.h"
#include "tests/support/TestInstrument.h"
#include "tests/support/TestMouse.h"
#include "widgets/rows/PropertyRow.h"

/** The layer column and both dock panels side by side on the screen, over an instrument with one layer for samples. */
struct EditorScene
{
    EditorScene();
    ~EditorScene();

    /** Gives the preset to both panels. */
    void showPreset();

    void click (juce::Component&);

    ScopedHome home;
    TestInstrument instrument;
    juce::ValueTree preset = instrument.getPreset();
    SynthEditor synthEditor { instrument.engine.instrumentParameters };
    FXEditorPanel fxPanel;
    SynthEditorPanel synthPanel;

    /** Has its size before it opens: a window manager may else answer late with the first one. */
    struct Window final : public juce::Component
    {
        Window()    { setSize (1100, 900); }
    };

    Window window;
    TestMouse mouse { window };
};

/** "CHORUS/Mix" for a row of a dock panel, "OSC/Detune" for a module's. */
juce::String getPath (const PropertyRow&);
PropertyRow& findRow (juce::Component& parent, const juce::String& path);

/** Sets its slider, list or switch to something clearly different, as the user does. */
void changeRow (PropertyRow&);

/** The titles, with commas between. */
juce::String getOpenSections (juce::Component& panel);

/** What an engine that has just loaded this instrument makes of a few overlapping notes and a bend. */
juce::AudioBuffer<float> renderPhrase (const juce::ValueTree& instrument, double seconds = 0.4);
bool soundsDifferent (const juce::AudioBuffer<float>&, const juce::AudioBuffer<float>&);

/** Sets properties as a project file does: "drive=6 driveOnOff=1". */
void setProperties (juce::ValueTree node, const juce::String& assignments);
