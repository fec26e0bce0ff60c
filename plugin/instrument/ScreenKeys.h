#pragma once

#include "engine/MidiInbox.h"

/** Joins the keyboards and pads of the interface to the audio thread, which must stay out of their state: that locks.
    What is clicked there is played, and what the host plays is shown there. */
class ScreenKeys final : private juce::MidiKeyboardState::Listener
{
public:
    explicit ScreenKeys (juce::MidiKeyboardState&);
    ~ScreenKeys() override;

    /** Audio thread. Adds the host's short messages and the clicked notes. */
    void takeBlock (const juce::MidiBuffer& fromHost, juce::MidiBuffer& destination, int numSamples, double sampleRate) noexcept;

    /** Audio thread, or while it doesn't run: no key is down any more, and waiting clicks are dropped. */
    void reset() noexcept;

    /** Message thread. A note that came and went since the last call shows until the next. */
    void showHostNotes();

private:
    void follow (const juce::uint8* message) noexcept;
    void handleNoteOn (juce::MidiKeyboardState*, int channel, int note, float velocity) override;
    void handleNoteOff (juce::MidiKeyboardState*, int channel, int note, float velocity) override;

    struct Key
    {
        std::atomic<int> channelsHolding { 0 }; // a bit for each
        std::atomic<bool> wasStruck { false };
    };

    juce::MidiKeyboardState& state;
    MidiInbox clicks;
    std::array<Key, 128> keys;
};
