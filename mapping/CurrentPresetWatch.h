#pragma once

#include "model/instrument/InstrumentParameters.h"

/** Keeps a listener registered with whichever preset is the current one, and with no other. */
class CurrentPresetWatch final : private InstrumentParameters::Listener
{
public:
    CurrentPresetWatch (InstrumentParameters&, PresetParameters::Listener&);
    ~CurrentPresetWatch() override;

    /** Another preset is current now, or none. */
    std::function<void()> onPresetChanged;

private:
    void listenTo (PresetParameters*);
    void follow();

    void newInstrumentLoaded() override    { follow(); }
    void presetSelected (int) override     { follow(); }
    void presetAdded (int) override        { follow(); }
    void presetRemoved (int) override      { follow(); }
    void presetOrderChanged() override     { follow(); }

    InstrumentParameters& instrument;
    PresetParameters::Listener& listener;
    juce::WeakReference<PresetParameters> preset;
};
