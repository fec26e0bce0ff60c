#include "editors/synth/ModuleRows.h"

#include "controls/rows/CatalogueRows.h"
#include "model/IDs.h"
#include "model/instrument/Catalogue.h"

const RowTable& getModuleRows (const juce::Identifier& moduleType)
{
    static const RowTable none,
        oscillator  { { "Synth Enabled", IDs::synthEnabled,    Rows::parameter ("On") },
                      { "Waveform",      IDs::synthWaveform,   Rows::parameter() },
                      { "Pulse Width",   IDs::synthPulseWidth, Rows::parameter ("%") },
                      { "Detune",        IDs::synthDetune,     Rows::parameter (" cents") },
                      { "Unison",        IDs::synthUnison,     Rows::parameter() },
                      { "Spread",        IDs::synthSpread,     Rows::parameter ("%") },
                      { "Morph",         IDs::synthPhase,      Rows::parameter ("") },
                      { "Pan",           IDs::synthPan,        Rows::parameter ("") } },

        lfo         { { "LFO Type",      IDs::lfoType,         Rows::parameter() },
                      { "LFO Rate",      IDs::lfoRate,         Rows::parameter ("Hz") },
                      { "LFO Depth",     IDs::lfoDepth,        Rows::parameter ("%") },
                      { "LFO Routing",   IDs::lfoRouting,      Rows::parameter() } },

        arpeggiator { { "Arp Enabled",   IDs::arpEnabled,      Rows::toggle ("On") },
                      { "Arp Mode",      IDs::arpMode,         Rows::parameter() },
                      { "Arp Speed",     IDs::arpSpeed,        Rows::parameter ("Hz") },
                      { "Arp Octaves",   IDs::arpOctaves,      Rows::parameter() },
                      { "Arp Gate",      IDs::arpGate,         Rows::choice (arpGateStrs) }, // a preset's is in per cent
                      { "Arp Swing",     IDs::arpSwing,        Rows::parameter ("%") },
                      { "Arp Steps",     IDs::arpSteps,        Rows::parameter() },
                      { "Arp Pattern",   IDs::arpPattern,      Rows::parameter() } };

    return moduleType == IDs::OSC ? oscillator : moduleType == IDs::LFO ? lfo : moduleType == IDs::ARP ? arpeggiator : none;
}
