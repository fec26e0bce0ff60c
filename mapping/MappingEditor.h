#pragma once

#include "library/browsers/presets/PresetManager.h"
#include "widgets/StandInPage.h"
#include "widgets/StandInPanel.h"

class InstrumentParameters;

/** The sample editor's column of properties; the dock shows it. */
class PropertiesMenu final : public StandInPanel
{
public:
    PropertiesMenu() : StandInPanel ("Sample Properties") {}

    std::function<void (juce::Identifier)> onParameterClicked;
};

class MappingEditor final : public StandInPage
{
public:
    MappingEditor (InstrumentParameters& instrument, juce::MidiKeyboardState&) : StandInPage ("Sample Editor"), presetManager (instrument) {}

    /** Adds the files as samples. */
    void loadSamples (const juce::Array<juce::File>&) {}
    void launchSampleFileChooser() {}

    /** What the last MIDI message was, in words. */
    void showMidiMessage (const juce::String& text)    { lastMidiMessage = text; }

    std::function<void (juce::File)> onPreviewFile;
    std::function<void()> onStopPreview;

    PresetManager presetManager;
    PropertiesMenu propertiesMenu;
    juce::String lastMidiMessage;
};
