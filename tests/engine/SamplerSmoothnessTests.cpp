/*
 * Looks for clicks by comparing the largest step between neighbouring samples with the largest
 * step of the sine being played. Each case sets up an instrument, plays 6000 samples with its
 * events, makes an edit while the note may still sound, and plays 20000 more. Both stretches are
 * joined before measuring, so a jump at the edit counts too. Starts, ends and loop points mostly
 * lie in the middle of a cycle, where a bare cut would give a step far above the limit.
 */
#include "tests/support/TestInstrument.h"

/** Plays sines: wherever two samples lie further apart than in the sines themselves, something clicks. */
struct SamplerSmoothnessTests final : public juce::UnitTest
{
    SamplerSmoothnessTests() : juce::UnitTest ("Sampler smoothness", "engine") {}

    void runTest() override
    {
        using Instrument = TestInstrument;
        using Edit = std::function<void (Instrument&)>;

        beginTest ("no edge, seam or edit clicks");

        const auto on = [] (int sample, int key) { return Instrument::Event { sample, Instrument::on (key) }; };
        const auto off = [] (int sample, int key) { return Instrument::Event { sample, Instrument::off (key) }; };
        const Edit nothing = [] (Instrument&) {};

        struct Case
        {
            const char* what;
            // The steps of overlapping sines can add up, so this raises the limit. In "stolen
            // voices" there is one voice, but the keys at 3001, 3017 and 3055 come so close
            // together that notes fading out overlap with the new one.
            int numNotes;                       // that sound at once
            // Positions count from the start of the first stretch and must lie below 6000, as the
            // second one gets no events.
            std::vector<Instrument::Event> events;
            // The first edit comes ahead of prepare and reload, the second between the two
            // stretches, on the loaded instrument.
            Edit before, halfway;
        };

        const std::vector<Case> cases {
            { "hard start and end", 1, { on (10, 60) }, [] (Instrument& i)
              {
                  // A cycle has 120 samples, so 1027 lies 67 samples into one: the sound begins
                  // away from the zero crossing.
                  i.getLayer().getChild (0).setProperty (IDs::sampleStart, 1027, nullptr);
                  i.getLayer().getChild (0).setProperty (IDs::sampleEnd, 9003, nullptr);
              }, nothing },
            { "release 0", 1, { on (10, 60), off (3000, 60) }, [] (Instrument& i) { i.getPreset().setProperty (IDs::release, 0.0, nullptr); }, nothing },
            { "stolen voices", 3, { on (10, 60), on (1003, 60), on (3001, 60), on (3017, 60), on (3055, 60) },
              [] (Instrument& i) { i.getPreset().setProperty (IDs::numVoices, 1, nullptr); }, nothing },
            { "mono with restart", 2, { on (10, 60), on (2003, 60), on (4022, 60) }, [] (Instrument& i) { i.getPreset().setProperty (IDs::synthMode, 0, nullptr); }, nothing },
            { "loop seam with fade", 1, { on (10, 60) }, [] (Instrument& i)
              {
                  auto sample = i.getLayer().getChild (0);
                  sample.setProperty (IDs::loopMode, 1, nullptr);
                  sample.setProperty (IDs::loopStart, 4111, nullptr); // ends in another phase than it starts
                  // The loop is 2931 samples long, 24 cycles and 51 samples, so its ends don't
                  // match without the fade.
                  sample.setProperty (IDs::loopEnd, 7042, nullptr);
                  sample.setProperty (IDs::loopFade, 40.0, nullptr);
              }, nothing },
            { "loop seam as it is", 1, { on (10, 60) }, [] (Instrument& i)
              {
                  auto sample = i.getLayer().getChild (0);
                  sample.setProperty (IDs::loopMode, 1, nullptr);
                  sample.setProperty (IDs::loopStart, 4111, nullptr);
                  // 5910 samples are 49 cycles and 30 samples. No fade is set here, so the jump
                  // from one phase to the other has to be smoothed without it.
                  sample.setProperty (IDs::loopEnd, 10021, nullptr); // a quarter of a cycle later
              }, nothing },
            { "loop from the very start", 1, { on (10, 60) }, [] (Instrument& i)
              {
                  auto sample = i.getLayer().getChild (0);
                  sample.setProperty (IDs::loopMode, 1, nullptr);
                  // No sound lies ahead of sample 0 that a fade at the seam could use, and the
                  // length of 3042 isn't a whole number of cycles either.
                  sample.setProperty (IDs::loopStart, 0, nullptr);
                  sample.setProperty (IDs::loopEnd, 3042, nullptr);
                  sample.setProperty (IDs::loopFade, 40.0, nullptr);
              }, nothing },
            { "tiny loop", 1, { on (10, 60) }, [] (Instrument& i)
              {
                  auto sample = i.getLayer().getChild (0);
                  sample.setProperty (IDs::loopMode, 1, nullptr);
                  sample.setProperty (IDs::loopStart, 480, nullptr);
                  // At 240 samples the seam comes back every 5 ms, so whatever is done at a seam
                  // has little time before the next one. The ends match in phase, which leaves the
                  // handling itself as the source of a click.
                  sample.setProperty (IDs::loopEnd, 720, nullptr); // two cycles
              }, nothing },
            { "gain jump", 1, { on (10, 60) }, nothing, [] (Instrument& i) { i.getPreset().setProperty (IDs::gain, -40.0, nullptr); } },
            { "sample gain and pan jump", 1, { on (10, 60) }, nothing, [] (Instrument& i)
              {
                  // Gain and pan change in the same pause, so both jumps meet in one place.
                  i.getLayer().getChild (0).setProperty (IDs::sampleGain, -60.0, nullptr);
                  i.getLayer().getChild (0).setProperty (IDs::samplePan, 100.0, nullptr);
              } },
            { "loop moved under the note", 1, { on (10, 60) }, [] (Instrument& i)
              {
                  auto sample = i.getLayer().getChild (0);
                  sample.setProperty (IDs::loopMode, 1, nullptr);
                  sample.setProperty (IDs::loopStart, 1200, nullptr);
                  sample.setProperty (IDs::loopEnd, 4800, nullptr);
              }, [] (Instrument& i)
              {
                  // Both loops hold whole cycles, 30 before and 10 after, so their seams are even.
                  // What is tried is the change under a sounding note.
                  i.getLayer().getChild (0).setProperty (IDs::loopEnd, 2400, nullptr);
                  i.waitForEdits();
              } },
            { "mode switch", 1, { on (10, 60) }, nothing, [] (Instrument& i) { i.engine.tryOut (AudioModuleManager::synthModule); } },
            { "all sound off", 1, { on (10, 60), { 5007, juce::MidiMessage::allSoundOff (1) } }, nothing, nothing },
            { "all sound off once more just before the end", 1, { on (10, 60), { 5007, juce::MidiMessage::allSoundOff (1) }, { 5222, juce::MidiMessage::allSoundOff (1) } }, nothing, nothing },
            { "reload", 1, { on (10, 60) }, nothing, [] (Instrument& i) { i.reload(); } },
            { "sample removed", 1, { on (10, 60) }, nothing, [] (Instrument& i)
              {
                  // The note still sounds when its sample leaves the tree and the instrument
                  // reloads, so it has to fade out without a step.
                  i.getLayer().removeChild (0, nullptr);
                  i.reload();
              } } };

        constexpr double frequency = 400.0, sampleRate = 48000.0;
        constexpr float level = 0.5f;
        // A sine is steepest where it crosses zero: 0.5 * 2 pi * 400 / 48000 gives about 0.026
        // from one sample to the next.
        const auto ownStep = level * (float) (juce::MathConstants<double>::twoPi * frequency / sampleRate);

        for (const auto& c : cases)
        {
            Instrument instrument;
            // 12011 samples are 100 cycles and 11 samples, so the file breaks off within a cycle.
            // A note without a loop runs into that end during the second stretch.
            instrument.addSample (instrument.writeFile (
                "a.wav", Instrument::makeSine (frequency, sampleRate, 12011, 2, level), sampleRate));
            // Takes away the fade that an attack would give, so the start itself has to be smooth.
            // It comes before the edit of the case, which could still change it.
            instrument.getPreset().setProperty (IDs::attack, 0.0, nullptr);
            c.before (instrument);
            // Small blocks of 64 put many block borders into the sound, where a gain that moves in
            // steps would show.
            instrument.engine.prepare (sampleRate, 64);
            instrument.reload();

            // Most cases leave the key down here, so that the edit which follows meets a sounding
            // note.
            auto first = instrument.play (6000, c.events, 64);
            c.halfway (instrument);
            auto second = instrument.play (20000, {}, 64);

            // Joined into one buffer, or the step from the last sample before the edit to the
            // first one after it would go unmeasured.
            juce::AudioBuffer<float> sound (2, first.getNumSamples() + second.getNumSamples());

            for (int channel = 0; channel < 2; ++channel)
            {
                sound.copyFrom (channel, 0, first, channel, 0, first.getNumSamples());
                sound.copyFrom (channel, first.getNumSamples(), second, channel, 0, second.getNumSamples());
            }

            // Silence has no steps and would pass the check below, so the note must have been
            // heard first.
            expectGreaterThan (sound.getMagnitude (0, 6000), 0.3f, c.what);
            // A single note may reach 1.4 times its own steepest step, about 0.037. The extra 0.4
            // leaves room for the short fades that smooth an edge.
            expectLessThan (getSteepest (sound) / ownStep, (float) c.numNotes + 0.4f, c.what);
        }
    }
};

static SamplerSmoothnessTests samplerSmoothnessTests;
