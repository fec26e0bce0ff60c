#pragma once

/** Every MIDI input plays as soon as it is there, unless the user has switched it off. Message thread. */
class MidiInputs
{
public:
    explicit MidiInputs (juce::AudioDeviceManager& manager) : devices (manager) {}
    virtual ~MidiInputs() = default;

    /** Those with these names stay off. */
    void start (const juce::StringArray& silentNames);

    /** Takes over what the user has ticked and unticked. False when that was nothing. */
    bool noteChoice();
    const juce::StringArray& getSilentNames() const    { return silent; }

    /** Nobody will let go of its keys any more. */
    std::function<void (const juce::String& identifier)> onGone;

protected:
    /** Whenever inputs come or go. */
    void update();

    virtual juce::Array<juce::MidiDeviceInfo> findAll() const         { return juce::MidiInput::getAvailableDevices(); }
    virtual bool isOn (const juce::String& identifier) const          { return devices.isMidiInputDeviceEnabled (identifier); }
    virtual void setOn (const juce::String& identifier, bool on)      { devices.setMidiInputDeviceEnabled (identifier, on); }

private:
    struct Input
    {
        juce::MidiDeviceInfo info;
        bool isOn;
    };

    juce::AudioDeviceManager& devices;
    juce::StringArray silent;
    std::vector<Input> present;
    juce::MidiDeviceListConnection listChanges;
};
