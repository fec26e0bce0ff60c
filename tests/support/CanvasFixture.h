#pragma once

#include "designer/DesignerHost.h"
#include "designer/canvas/GUIView.h"
#include "model/instrument/InstrumentParameters.h"

/** A canvas over a project of its own, in a host as the program's window is one. */
class CanvasFixture : public juce::Component,
                            public DesignerHost
{
public:
    explicit CanvasFixture (juce::ValueTree project = createProject());
    ~CanvasFixture() override;

    /** A blank interface, 1000 by 600, and the default instrument. */
    static juce::ValueTree createProject();

    EffectsProcessor* getEffectsProcessor() override        { return nullptr; }
    PresetParameters* getCurrentPreset() override           { return instrument.getCurrentPreset(); }
    InstrumentParameters& getInstrument() override          { return instrument; }
    int getActiveAudioModule() const override               { return activeModule; }
    void setActiveAudioModule (int module) override         { activeModule = module; }

    juce::ValueTree project, gui;
    InstrumentParameters instrument;
    int activeModule = 0;
    juce::MidiKeyboardState keyboardState;
    GUIView canvas;
};

/** What is wrong between the interface's tree, its numbers, the selection and the canvas; empty when all agree. */
juce::String findDisagreement (GUIView& canvas);

/** A copy without what is no edit, and what an undo may leave changed: numbers, the selection, and which groups of layers are open. */
juce::ValueTree withoutNumbers (const juce::ValueTree& gui);

juce::Rectangle<int> getBounds (const juce::ValueTree& controlNode);
