#pragma once

/** The keys and pedals that are down on a keyboard. */
class HeldKeys
{
public:
    void follow (const juce::MidiMessage& message)
    {
        if (message.isNoteOnOrOff())
            set (message, message.getNoteNumber(), message.isNoteOn());
        else if (message.isController() && isPedal (message.getControllerNumber()))
            set (message, firstPedal + message.getControllerNumber(), message.getControllerValue() > 0);
    }

    /** What the keyboard would have sent. */
    std::vector<juce::MidiMessage> release()
    {
        std::vector<juce::MidiMessage> messages;

        for (const auto& [channel, number] : std::exchange (down, {}))
            messages.push_back (number < firstPedal ? juce::MidiMessage::noteOff (channel, number)
                                                    : juce::MidiMessage::controllerEvent (channel, number - firstPedal, 0));

        return messages;
    }

private:
    static bool isPedal (int controller)    { return controller >= 64 && controller <= 69; }

    void set (const juce::MidiMessage& message, int number, bool isDown)
    {
        if (isDown)
            down.insert ({ message.getChannel(), number });
        else
            down.erase ({ message.getChannel(), number });
    }

    static constexpr int firstPedal = 128; // after the notes

    std::set<std::pair<int, int>> down;
};
