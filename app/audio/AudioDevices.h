#pragma once

/** The audio device and the MIDI inputs, as the user chose them. Message thread. */
class AudioDevices
{
public:
    /** Opens what was chosen last time, or else the system's device. Without any the program runs in silence. */
    void open();

    void save();

    /** To be called often. Brings back a device whose server went away, as soon as that runs again. */
    void reopenLostDevice();

    juce::AudioDeviceManager manager;

private:
    std::optional<juce::AudioDeviceManager::AudioDeviceSetup> lostDevice;
    juce::uint32 lastAttemptMs = 0;
};
