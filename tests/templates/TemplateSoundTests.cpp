/*
 * Renders each template twice per control, with the control low and then high, and expects the two
 * recordings to differ. expectEveryControlIsHeard walks the controls of the GUI and is given the
 * way to play: playInApplication goes through the engine and ValueRouter, playInPlugin through the
 * exported plug-in, which is used for fx templates alone. Both start from a copy of the project's
 * first preset, apply the settings in order and return numFrames frames for getDifference. This
 * works only if equal settings give equal sound, so that is checked first.
 */
#include "app/links/ValueRouter.h"
#include "projects/VantrelAppParameters.h"
#include "tests/plugin/TestPlugin.h"
#include "tests/support/ScopedHome.h"
#include "tests/support/TemplateFiles.h"
#include "tests/support/TestInstrument.h"

namespace
{
    using Settings = std::vector<std::pair<juce::String, float>>;
    using Sound = juce::AudioBuffer<float>;

    // Half a second at 48000 Hz, or three of the 8000-frame periods of getNoise.
    constexpr int numFrames = 24000;

    /** What has to be on for a control to be heard, where the template's first preset has it off. */
    const std::map<juce::String, Settings> sections
    {
        { "Synth Pulse Width",    { { "Synth Waveform", 2.0f / 3.0f } } },
        { "Arp Mode",             { { "arpEnabled", 1.0f } } },
        { "Arp Speed",            { { "arpEnabled", 1.0f } } },
        { "Arp Gate",             { { "arpEnabled", 1.0f }, { "Arp Speed", 0.6f } } },
        { "Glide Time",           { { "synthMode", 0.0f } } },
        { "Delay Time",           { { "Delay Mix", 0.5f } } },
        { "Delay Feedback",       { { "Delay Mix", 0.5f }, { "Delay Time", 0.05f } } },
        { "Compressor Mix",       { { "Compressor Ratio", 0.8f }, { "Compressor Threshold", 0.3f } } },
        { "Compressor Threshold", { { "Compressor Ratio", 0.8f }, { "Compressor Mix", 1.0f } } },
        { "Compressor Ratio",     { { "Compressor Threshold", 0.3f }, { "Compressor Mix", 1.0f } } },
        { "Limiter On/Off",       { { "Gain", 1.0f } } },
        { "veq:mb:xover:2",       { { "veq:mb:bands", 1.0f } } }
    };

    /** They open or show something; and shelves have no Q. */
    const juce::StringArray silentLinks { "togglePresetBrowser", "toggleExpansionBrowser", "veq:display", "veq:spectrum",
                                          "veq:band:0:q", "veq:band:4:q" };

    /** Bursts of noise: every frequency, and edges for what follows the level. */
    float getNoise (int frame)
    {
        // The seed depends on the frame alone, so each rendering gets the same noise, in whatever
        // order frames are asked for. The product fits in 64 signed bits for frames up to 58000,
        // well above numFrames. Loud halves reach 0.8 and quiet ones 0.05.
        juce::Random random ((juce::int64) frame * frame * 2654435761ll);
        return (random.nextFloat() - 0.5f) * (frame % 8000 < 4000 ? 1.6f : 0.1f);
    }

    juce::ValueTree getFirstPreset (const juce::ValueTree& project)
    {
        // The copy has no parent, so it can be appended to another tree, and playing it leaves the
        // project as it was for the next control.
        return project.getChildWithName (IDs::INSTRUMENT).getChildWithName (IDs::PRESET).createCopy();
    }

    Sound playInApplication (const juce::ValueTree& project, const Settings& settings)
    {
        TestInstrument player;
        player.tree.removeAllChildren (nullptr);
        player.tree.appendChild (getFirstPreset (project), nullptr);

        if (project[IDs::pluginType] == "fx")
        {
            // Effects need something to work on: the noise becomes a sample in a layer of its own,
            // which the notes below then play.
            Sound noise (1, numFrames);

            for (int i = 0; i < numFrames; ++i)
                noise.setSample (0, i, getNoise (i));

            player.getPreset().appendChild (createLayerState (1, "Noise"), nullptr);
            player.addSample (player.writeFile ("noise.wav", noise, 48000.0));
        }

        VantrelAppParameters parameters (nullptr);
        ValueRouter router (player.engine, parameters);

        for (const auto& [link, value] : settings)
            router.setValue (link, value);

        // The settings are made before the engine is prepared and reloaded, so the sound starts
        // with them in place.
        player.engine.prepare (48000.0, 512);
        player.reload();
        // Two notes follow the first by 2000 frames, which gives a glide an earlier pitch to start
        // from. The last 4000 frames hold the release.
        return player.play (numFrames, { { 0, player.on (60) }, { 2000, player.on (64) }, { 2000, player.on (67) },
                                         { 20000, player.off (60) }, { 20000, player.off (64) }, { 20000, player.off (67) } });
    }

    Sound playInPlugin (const juce::ValueTree& project, const Settings& settings)
    {
        TestPlugin exported;
        exported.plugin.applyPresetTree (getFirstPreset (project), 0, "FACTORY", -1, -1, {});

        for (const auto& [link, value] : settings)
            exported.plugin.setParameterValue (link, value);

        exported.restart();
        return exported.render (numFrames / exported.sampleRate, getNoise);
    }

    // The largest deviation in either channel. The first sound is taken by value because the
    // second is subtracted from it in place; both need two channels and numFrames frames.
    float getDifference (Sound first, const Sound& second)
    {
        for (int channel = 0; channel < 2; ++channel)
            first.addFrom (channel, 0, second, channel, 0, numFrames, -1.0f);

        return first.getMagnitude (0, numFrames);
    }
}

struct TemplateSoundTests final : juce::UnitTest
{
    TemplateSoundTests() : UnitTest ("Sound of the templates", "templates") {}

    void runTest() override
    {
        const ScopedHome home;

        for (const juce::String templateName :
             { "Default", "Vantrel FX Showcase", "Vantrel EQ Mastering Showcase", "Vantrel Advanced EQ Lab" })
        {
            const auto project = loadTemplate (templateName);

            beginTest ("every control of " + templateName + " is heard in the application");
            expectEveryControlIsHeard (project, playInApplication);

            if (project[IDs::pluginType] == "fx")
            {
                beginTest ("and in the plug-in made of " + templateName);
                expectEveryControlIsHeard (project, playInPlugin);
            }
        }
    }

    void expectEveryControlIsHeard (const juce::ValueTree& project, Sound (*play) (const juce::ValueTree&, const Settings&))
    {
        constexpr float leastDifference = 0.001f;
        // The limit is a tenth of what counts as heard, so chance differences between renderings
        // can't pass for the effect of a control.
        expectLessThan (getDifference (play (project, {}), play (project, {})), leastDifference / 10.0f, "it sounds the same each time");

        for (const auto& control : project.getChildWithName (IDs::GUI))
        {
            const auto link = control[IDs::linkID].toString();

            // A knob, fader or button added to a template is tested without further ado; if it
            // isn't meant to change the sound, its link belongs in silentLinks. Other kinds of
            // control are passed over.
            if (! (control.hasType (IDs::KNOB) || control.hasType (IDs::FADER) || control.hasType (IDs::BUTTON))
                || silentLinks.contains (link))
                continue;

            const auto playAt = [&] (float position)
            {
                // The control under test is set last, after what it needs. Delay Feedback, for
                // example, gets Delay Mix 0.5 and Delay Time 0.05 first, then its own 0.03 or 0.8.
                auto settings = sections.contains (link) ? sections.at (link) : Settings();
                settings.emplace_back (link, position);
                return play (project, settings);
            };

            expectGreaterThan (getDifference (playAt (0.03f), playAt (0.8f)), leastDifference, link);
        }
    }
};

static TemplateSoundTests templateSoundTests;
