#pragma once

/** What an exported plug-in makes of its presets: an effect on the host's audio, or an instrument.

    But for the audio thread's two, all calls come under the processor's session lock, on any thread. */
class PluginSound
{
public:
    virtual ~PluginSound() = default;

    /** An instrument takes MIDI instead of audio. Any thread. */
    virtual bool isInstrument() const noexcept = 0;

    /** Brings a preset of an older kind up to date. Needs no lock. */
    virtual void adapt (juce::ValueTree /*preset*/) const {}

    /** The very next block has this sound. May complete the tree, and keeps no hold of it. */
    virtual void load (juce::ValueTree preset) = 0;

    /** A control was moved: changes the sound and the preset that it has. True when the Visual EQ has changed with it. */
    virtual bool setValue (juce::ValueTree preset, const juce::String& linkID, float value) = 0;

    /** Where a control stands, from 0 to 1; nothing when neither the preset nor the sound knows. */
    virtual std::optional<float> getValue (const juce::ValueTree& preset, const juce::String& linkID) const = 0;

    /** Message thread: shows the notes that the audio thread plays, and does what it has left to be done. True when there
        will be more of that. */
    virtual bool followAudioThread() { return false; }

    /** How long the last sound can go on. Any thread; needs no lock. */
    virtual double getTailSeconds() const noexcept = 0;

    /** No block runs meanwhile. */
    virtual void prepare (double sampleRate, int maximumBlockSize) = 0;

    // Audio thread

    /** Forgets the sound. */
    virtual void reset() noexcept = 0;

    /** Mono or stereo. Without a tempo the last one stays. An instrument also takes empty blocks: their notes sound with the
        next one. */
    virtual void process (juce::AudioBuffer<float>&, const juce::MidiBuffer&, std::optional<double> hostTempo) noexcept = 0;

    /** What the interface's keyboards, pads and MIDI meters play and show. Message thread. */
    juce::MidiKeyboardState keyboardState;
};

std::unique_ptr<PluginSound> createEffectSound();

/** With the samples of the bundle that this code runs in, and of its expansions. */
std::unique_ptr<PluginSound> createInstrumentSound();
