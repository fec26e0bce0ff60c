/*
 * Renders one note for each row of a table and compares the left channel at given times with
 * levels worked out by hand. Each row gets its own instrument, built from the same rising slope,
 * with settings laid over the sample, the layer and the preset before loading. On the slope the
 * value at a moment is the place in seconds times the gain, so a wrong offset and a wrong gain
 * both show.
 */
#include "tests/support/TestInstrument.h"

/** Plays a second of sound that rises evenly from 0 to 1, so that the level tells both the place and the gain. */
struct SampleSettingsTests final : public juce::UnitTest
{
    SampleSettingsTests() : juce::UnitTest ("Sample settings", "engine") {}

    using Settings = std::vector<juce::NamedValueSet::NamedValue>;

    struct Case
    {
        const char* what;
        // Each list goes to its own node. Percentages multiply what the preset says: a decay of 6
        // s at 50 % in the sample and 50 % in the layer lasts 1.5 s.
        Settings sample, layer, preset;
        // For a part from 12000 to 24000 the slope begins at 0.25, so after 0.1 s the level is
        // 0.35, and after 0.26 s the part is over.
        std::vector<std::pair<double, float>> levels; // on the left, so many seconds after the note began
    };

    void runTest() override
    {
        // Gains and pans multiply: at 0.5 s, -6.02 dB twice leaves a quarter, pan 50 halves the
        // left side and pan 20 leaves 0.8 of it, so 0.5 * 0.25 * 0.5 * 0.8 = 0.05. A release falls
        // by 60 dB over its time: 1.8 s at 50 % are 0.9 s, and 0.3 s after key up it is down by 20
        // dB, which makes 0.09 out of 0.9.
        beginTest ("each setting of a sample, its layer and its preset does what its label says");

        // Key 60 goes down with velocity 127, and up after 0.6 s
        for (const auto& c : std::vector<Case> {
            { "plain", {}, {}, {}, { { 0.5, 0.5f }, { 0.7, 0.0f } } },
            { "the very ends of all ranges", { { IDs::keyStart, 60 }, { IDs::keyEnd, 60 }, { IDs::velStart, 127 } },
              { { IDs::keyStart, 60 }, { IDs::keyEnd, 60 } }, {}, { { 0.5, 0.5f } } },
            { "other keys", { { IDs::keyStart, 61 } }, {}, {}, { { 0.5, 0.0f } } },
            { "softer notes", { { IDs::velEnd, 126 } }, {}, {}, { { 0.5, 0.0f } } },
            { "layer on other keys", {}, { { IDs::keyEnd, 59 } }, {}, { { 0.5, 0.0f } } },
            { "a part", { { IDs::sampleStart, 12000 }, { IDs::sampleEnd, 24000 } }, {}, {}, { { 0.1, 0.35f }, { 0.26, 0.0f } } },
            { "no end", { { IDs::sampleStart, 12000 }, { IDs::sampleEnd, 0 } }, {}, {}, { { 0.5, 0.5f } } },
            { "an end behind the file", { { IDs::sampleStart, 36000 }, { IDs::sampleEnd, 900000 } }, {}, {}, { { 0.2, 0.95f }, { 0.26, 0.0f } } },
            { "a part reversed", { { IDs::sampleReversed, true }, { IDs::sampleEnd, 24000 } }, {}, {}, { { 0.1, 0.4f }, { 0.51, 0.0f } } },
            { "a loop reversed", { { IDs::sampleReversed, true }, { IDs::loopMode, 1 }, { IDs::loopStart, 33600 }, { IDs::loopEnd, 43200 } }, {}, {},
              { { 0.05, 0.95f }, { 0.35, 0.85f }, { 0.58, 0.82f } } },
            { "a loop runs on in the release", { { IDs::loopMode, 1 }, { IDs::loopStart, 9600 }, { IDs::loopEnd, 19200 } }, {}, { { IDs::release, 3.0 } },
              { { 0.5, 0.3f }, { 0.9, 0.15f } } },
            { "one shot", { { IDs::oneShot, true }, { IDs::loopMode, 1 }, { IDs::loopEnd, 9600 } }, {}, { { IDs::sustain, 0.1 } }, { { 0.9, 0.9f }, { 1.01, 0.0f } } },
            { "gains and pans", { { IDs::sampleGain, -6.02 }, { IDs::samplePan, 50.0 } }, { { IDs::layerGain, -6.02 }, { IDs::layerPan, 20.0 } }, {}, { { 0.5, 0.05f } } },
            { "fades", { { IDs::sampleFadein, 0.4 }, { IDs::sampleFadeout, 0.8 } }, {}, {}, { { 0.2, 0.1f }, { 0.5, 0.3125f } } },
            { "a fade-in longer than the loop", { { IDs::sampleFadein, 0.4 }, { IDs::loopMode, 1 }, { IDs::loopEnd, 9600 } }, {}, {}, { { 0.3, 0.075f }, { 0.55, 0.15f } } },
            { "attack", {}, { { IDs::attackPct, 200.0 } }, { { IDs::attack, 0.2 } }, { { 0.2, 0.1f }, { 0.5, 0.5f } } },
            { "decay", { { IDs::decayPct, 50.0 } }, { { IDs::decayPct, 50.0 } }, { { IDs::decay, 6.0 }, { IDs::sustain, 0.0 } }, { { 0.5, 0.05f } } },
            { "sustain", { { IDs::sustainPct, 50.0 } }, { { IDs::sustainPct, 200.0 } }, { { IDs::sustain, 0.4 } }, { { 0.5, 0.2f } } },
            { "release", {}, { { IDs::releasePct, 50.0 } }, { { IDs::release, 1.8 } }, { { 0.9, 0.09f } } } })
        {
            const auto sound = play (c);

            // At full gain 0.002 on the slope equals 96 samples, so a smaller shift in time goes
            // unnoticed here.
            for (const auto& [seconds, level] : c.levels)
                expectWithinAbsoluteError (sound.getSample (0, (int) (seconds * sampleRate)), level, 0.002f,
                                           c.what + (" at " + juce::String (seconds)));
        }
    }

    static juce::AudioBuffer<float> play (const Case& c)
    {
        // Exactly one second, as sampleRate is also the number of samples. The last value lies
        // just below 1.
        juce::AudioBuffer<float> slope (1, sampleRate);

        for (int i = 0; i < sampleRate; ++i)
            slope.setSample (0, i, (float) i / sampleRate);

        // The node is passed by value, but it still refers to the data of the instrument, so the
        // properties arrive there.
        const auto set = [] (juce::ValueTree node, const Settings& settings)
        {
            for (const auto& setting : settings)
                node.setProperty (setting.name, setting.value, nullptr);
        };

        TestInstrument instrument;
        set (instrument.addSample (instrument.writeFile ("a.wav", slope, sampleRate)), c.sample);
        set (instrument.getLayer(), c.layer);
        // Comes before the settings of the case, which may replace both. With any other attack or
        // release the plain rows would measure the envelope as well.
        set (instrument.getPreset(), { { IDs::attack, 0.0 }, { IDs::release, 0.0 } });
        set (instrument.getPreset(), c.preset);
        // The same rate as in the file, so that key 60 moves one sample on the slope for each
        // sample of output.
        instrument.engine.prepare (sampleRate, 512);
        instrument.reload();
        // 1.1 s reach past the latest time in the table, 1.01 s. Multiplying first matters, since
        // 11 / 10 alone would be 1 in whole numbers; the key goes up at sample 28800.
        return instrument.play (sampleRate * 11 / 10, { { 0, instrument.on (60) }, { sampleRate * 6 / 10, instrument.off (60) } });
    }

    static constexpr int sampleRate = 48000;
};

static SampleSettingsTests sampleSettingsTests;
