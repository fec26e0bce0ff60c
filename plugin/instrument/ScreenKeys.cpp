#include "plugin/instrument/ScreenKeys.h"

/** Not the one of the clicks, or the host's note-off would take a clicked key's end away. */
constexpr int channelOfHostNotes = 16;

ScreenKeys::ScreenKeys (juce::MidiKeyboardState& keyboardState) : state (keyboardState)    { state.addListener (this); }
ScreenKeys::~ScreenKeys()                                                                  { state.removeListener (this); }

void ScreenKeys::takeBlock (const juce::MidiBuffer& fromHost, juce::MidiBuffer& destination, int numSamples, double sampleRate) noexcept
{
    for (const auto event : fromHost)
    {
        if (event.numBytes > 3)
            continue;

        destination.addEvent (event.data, event.numBytes, juce::jlimit (0, numSamples - 1, event.samplePosition));

        if (event.numBytes == 3)
            follow (event.data);
    }

    clicks.takeBlock (destination, numSamples, sampleRate);
}

void ScreenKeys::follow (const juce::uint8* message) noexcept
{
    constexpr int noteOff = 0x80, noteOn = 0x90, controller = 0xb0, allSoundOff = 120, allNotesOff = 123;
    const auto type = message[0] & 0xf0, channel = 1 << (message[0] & 0x0f);
    auto& key = keys[message[1] & 0x7fu];

    if (type == noteOn && message[2] > 0)
    {
        key.channelsHolding |= channel;
        key.wasStruck = true;
    }
    else if (type == noteOn || type == noteOff)
    {
        key.channelsHolding &= ~channel;
    }
    else if (type == controller && (message[1] == allSoundOff || message[1] == allNotesOff))
    {
        for (auto& each : keys)
            each.channelsHolding &= ~channel;
    }
}

void ScreenKeys::reset() noexcept
{
    clicks.clear();

    for (auto& key : keys)
        key.channelsHolding = 0;
}

void ScreenKeys::showHostNotes()
{
    std::array<bool, 128> isStruck;

    // the ends first: a MIDI meter shows what came last
    for (size_t note = 0; note < keys.size(); ++note)
    {
        isStruck[note] = keys[note].wasStruck.exchange (false);

        if (! isStruck[note] && keys[note].channelsHolding == 0 && state.isNoteOn (channelOfHostNotes, (int) note))
            state.noteOff (channelOfHostNotes, (int) note, 0.0f);
    }

    for (size_t note = 0; note < keys.size(); ++note)
        if (isStruck[note])
            state.noteOn (channelOfHostNotes, (int) note, 1.0f);
}

void ScreenKeys::handleNoteOn (juce::MidiKeyboardState*, int channel, int note, float velocity)
{
    if (channel != channelOfHostNotes)
        clicks.add (juce::MidiMessage::noteOn (channel, note, velocity));
}

void ScreenKeys::handleNoteOff (juce::MidiKeyboardState*, int channel, int note, float velocity)
{
    if (channel != channelOfHostNotes)
        clicks.add (juce::MidiMessage::noteOff (channel, note, velocity));
}
