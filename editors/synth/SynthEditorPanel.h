#pragma once

#include "editors/panel/ParameterPanel.h"

class AudioModuleManager;

/** What a preset says of the synthesiser as a whole: voices, envelope, filter, the main effects and the output. */
class SynthEditorPanel final : public ParameterPanel
{
public:
    SynthEditorPanel();

    /** With an engine, which must outlive the panel, there are two more rows: they mix synthesiser and sampler. */
    void setAudioModuleManager (AudioModuleManager*);

    /** Opens the section of the parameter that a control is linked to. */
    void navigateToParameter (const juce::String& linkID);

    void resized() override    { layOutSections (getLocalBounds().reduced (4), 0); }

private:
    void addSections() override;
    juce::PropertyComponent* createHybridModeRow();
    juce::PropertyComponent* createHybridMixRow();

    AudioModuleManager* audioModuleManager = nullptr;
};
