#pragma once

class EffectsProcessor;
class InstrumentParameters;
class PresetParameters;

/** How the designer reaches the engine and the current preset. The program's main component is one; a test brings its own.
    The canvas and its controls look for it among the components that hold them.
*/
struct DesignerHost
{
    virtual ~DesignerHost() = default;

    /** Null without an engine. */
    virtual EffectsProcessor* getEffectsProcessor() = 0;
    virtual PresetParameters* getCurrentPreset() = 0;
    virtual InstrumentParameters& getInstrument() = 0;

    /** 0 sampler, 1 synth, 2 hybrid, 3 effects. */
    virtual int getActiveAudioModule() const = 0;
    virtual void setActiveAudioModule (int module) = 0;
};
