#pragma once

/** The choice of devices, as it is kept from one start to the next. */
class DeviceSettings
{
public:
    DeviceSettings();

    /** For juce::AudioDeviceManager: no inputs, neither audio nor MIDI. Null when the user has chosen no device, so that the
        system's will do.
    */
    std::unique_ptr<juce::XmlElement> getAudioDevice() const;

    /** The user wants no device. */
    bool isSilenceChosen() const    { return ! xml.hasAttribute (deviceName); }

    /** As the manager describes it. */
    void setAudioDevice (const juce::XmlElement&);

    /** The names of the MIDI inputs that the user has switched off. */
    juce::StringArray getSilentInputs() const;
    void setSilentInputs (const juce::StringArray&);

    void save() const;

private:
    static constexpr auto deviceName = "audioOutputDeviceName";

    juce::XmlElement xml { "DEVICESETUP" };
};
