#include "model/instrument/Catalogue.h"
#include "tests/plugin/TestPlugin.h"
#include "tests/support/SessionWatch.h"

class PluginControlsTests final : public juce::UnitTest
{
public:
    PluginControlsTests() : juce::UnitTest ("Exported plug-in's controls", "plugin") {}

    void runTest() override
    {
        beginTest ("What a control's position means");

        struct Case { const char* id; float value; const char* property; double stored; };

        for (const auto& c : { Case { "Delay Mix", 0.5f, "delayMix", 50.0 },
                               Case { "delayTimeMSec", 0.5f, "delayTimeMSec", 1500.0 },
                               Case { "delayTimeMSec", 250.0f, "delayTimeMSec", 250.0 },
                               Case { "delayTimeMSec", 9000.0f, "delayTimeMSec", 3000.0 },
                               Case { "delayTimeMSec", NAN, "delayTimeMSec", 500.0 },
                               Case { "my delay's rate", 0.0f, "delayTimeMSec", 0.0 },
                               Case { "delayDivision", 0.5f, "delayDivision", 7.0 },
                               Case { "filterType", 1.0f, "filterType", 2.0 },
                               Case { "filterType", 0.4f, "filterType", 1.0 },
                               Case { "filterCutoff", 0.5f, "filterCutoff", 632.455 },
                               Case { "arpOctaves", 0.5f, "arpOctaves", 2.0 },
                               Case { "arpOctaves", 9.0f, "arpOctaves", 3.0 },
                               Case { "mastergain", 1.0f, "gain", 12.0 },
                               Case { "Convolution Reverb Mix", 0.4f, "convReverbMix", 40.0 },
                               Case { "Reverb Time", 0.3f, "reverbSize", 30.0 } })
        {
            TestPlugin test;
            test.plugin.setParameterValue (c.id, c.value);
            expectWithinAbsoluteError ((double) test.plugin.getCurrentPresetState()[c.property], c.stored, 0.01, c.id);

            const auto index = findParameterIndex (c.property);
            expectWithinAbsoluteError (test.plugin.getParameterValue (c.id, 0.0f), toControlValue (index, c.stored), 0.0001f, c.id);
        }

        beginTest ("Controls of one setting agree; others keep their own value");
        {
            TestPlugin test;
            auto& plugin = test.plugin;
            plugin.setParameterValue ("Delay Mix", 0.2f);
            plugin.setParameterValue ("delayMix", 0.5f);
            expectWithinAbsoluteError (plugin.getParameterValue ("Delay Mix", 0.0f), 0.5f, 0.0001f);

            plugin.setParameterValue ("Volume", 0.3f);
            expectEquals (plugin.getParameterValue ("Volume", 0.9f), 0.3f);
            expectEquals (plugin.getParameterValue ("VOLUME", 0.9f), 0.9f);

            juce::MemoryBlock session;
            plugin.getStateInformation (session);
            TestPlugin other;
            other.plugin.setStateInformation (session.getData(), (int) session.getSize());
            expectEquals (other.plugin.getParameterValue ("Volume", 0.9f), 0.3f);
            expectWithinAbsoluteError (other.plugin.getParameterValue ("delayMix", 0.0f), 0.5f, 0.0001f);

            for (const auto& damaged : { juce::String(), juce::String ("<SESSION"), juce::String ("<SESSION/>"),
                                         juce::String ("<X><PRESET/></X>") })
                other.plugin.setStateInformation (damaged.toRawUTF8(), (int) damaged.getNumBytesAsUTF8());

            expectEquals (other.plugin.getParameterValue ("Volume", 0.9f), 0.3f, "after damaged sessions");
        }

        beginTest ("Hosts offer to save a session after a change, not after opening it");
        {
            ExportedPluginProcessor plugin;
            SessionWatch host (plugin);
            expectEquals (host.countChanges(), 0, "a new one");

            for (const auto* id : { "delayMix", "veq:band:2:gain", "Volume" })
            {
                plugin.setParameterValue (id, 0.4f);
                plugin.setParameterValue (id, 0.3f);
                expectEquals (host.countChanges(), 1, id);
            }

            plugin.applyPresetTree (juce::ValueTree (IDs::PRESET), -1, "USER", -1, -1, {});
            expectEquals (host.countChanges(), 1, "another preset");

            juce::MemoryBlock session;
            plugin.getStateInformation (session);
            plugin.setStateInformation (session.getData(), (int) session.getSize());
            expectEquals (host.countChanges(), 0, "an opened session");
        }

        beginTest ("Small values survive being saved and applied");
        {
            for (const auto& [id, value] : { std::pair ("delayMix", 0.008f), std::pair ("reverbMix", 0.01f),
                                             std::pair ("compressorAttack", 0.002f),
                                             std::pair ("compressorAttack", 0.0f), std::pair ("drive", 1.0f),
                                             std::pair ("compressorRelease", 0.5f) })
            {
                TestPlugin test;
                auto& plugin = test.plugin;
                plugin.setParameterValue (id, value);
                auto preset = plugin.getCurrentPresetState().createCopy();
                preset.removeChild (preset.getChildWithName (IDs::VantrelControlValues), nullptr);
                plugin.applyPresetTree (preset, -1, "USER", -1, -1, {});
                expectWithinAbsoluteError (plugin.getParameterValue (id, 0.5f), value, 0.0001f, id);
            }
        }
    }
};

static PluginControlsTests pluginControlsTests;
