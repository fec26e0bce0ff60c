#pragma once

#include "app/audio/DeviceSettings.h"
#include "app/audio/MidiInputs.h"
#include "app/audio/PlaybackClock.h"

/** The audio device and the MIDI inputs, as the user chose them. Message thread. */
class AudioDevices
{
public:
    /** Opens what was chosen last time, or else the system's device. Without any the program runs in silence until one is there. */
    void open();

    /** To be called when the user may have changed something. What the program itself has opened is no choice. */
    void saveChoice();

    /** To be called often, with the clock of what is being played. Brings back a device that was unplugged, or whose server
        went away, as soon as it is there again, and opens the first one when none was there at the start.
    */
    void reopenLostDevice (PlaybackClock&);

    juce::AudioDeviceManager manager;
    MidiInputs midiInputs { manager };

private:
    using Choice = std::pair<juce::String, juce::AudioDeviceManager::AudioDeviceSetup>;

    void openFirstDevice();
    void tryOtherTypes();
    Choice getCurrent() const    { return { manager.getCurrentAudioDeviceType(), manager.getAudioDeviceSetup() }; }

    static constexpr juce::uint32 shortestPauseMs = 1000, longestPauseMs = 10000;

    DeviceSettings settings;
    Choice known;
    std::optional<juce::AudioDeviceManager::AudioDeviceSetup> lostDevice;
    bool waitsForFirstDevice = false;
    juce::uint32 lastAttemptMs = 0, pauseMs = shortestPauseMs;
};
