#include "app/audio/DeviceCallback.h"

#include "engine/AudioModuleManager.h"

DeviceCallback::InstrumentMute::InstrumentMute (DeviceCallback& callback) : owner (callback)
{
    // a block that is being rendered ends first
    const juce::ScopedLock lock (owner.devices.getAudioCallbackLock());
    ++owner.numMutes;
}

DeviceCallback::DeviceCallback (juce::AudioDeviceManager& deviceManager, juce::MidiKeyboardState& keyboards,
                                AudioModuleManager& instrumentEngine)
    : devices (deviceManager), keyboardState (keyboards), engine (instrumentEngine)
{
    midi.ensureSize (MidiInbox::maxBytesInBlock);
    releases.ensureSize (MidiInbox::maxBytesInBlock);
    keyboardState.addListener (this);
}

DeviceCallback::~DeviceCallback()
{
    stop();
    keyboardState.removeListener (this);
}

void DeviceCallback::start()
{
    devices.addAudioCallback (this);
    devices.addMidiInputDeviceCallback ({}, this); // once for all inputs, also for those that come later
}

void DeviceCallback::stop()
{
    devices.removeMidiInputDeviceCallback ({}, this);
    devices.removeAudioCallback (this);
}

//==============================================================================
void DeviceCallback::audioDeviceAboutToStart (juce::AudioIODevice* device)
{
    sampleRate = device->getCurrentSampleRate();
    clock.start (sampleRate);
    inbox.clear(); // what was played without a device is over; some keys' ends may not have found room
    engine.audioDeviceAboutToStart (device);
    playground.prepareToPlay (device->getCurrentSampleRate(), device->getCurrentBufferSizeSamples());
    samplePreview.setSampleRate (device->getCurrentSampleRate());
}

void DeviceCallback::audioDeviceStopped() // on the device's own thread when its server goes away
{
    engine.audioDeviceStopped();
    playground.releaseResources();
}

/** Without new notes and the pedal's way down. What ends notes still reaches those that sound. */
juce::MidiBuffer& DeviceCallback::leaveOutPresses()
{
    const auto presses = [] (const juce::MidiMessageMetadata& event)
    {
        return Arpeggiator::isPress (event) || (event.numBytes == 3 && event.getMessage().isSustainPedalOn());
    };

    releases.clear();

    for (const auto event : midi)
        if (! presses (event))
            releases.addEvent (event.data, event.numBytes, event.samplePosition);

    return releases;
}

void DeviceCallback::audioDeviceIOCallbackWithContext (const float* const*, int, float* const* outputs, int numOutputs, int numSamples,
                                                       const juce::AudioIODeviceCallbackContext&)
{
    clock.add (numSamples);
    midi.clear();
    inbox.takeBlock (midi, numSamples, sampleRate);

    // One of the two plays the keys: the plug-in on its own page, the open project on all others
    const auto isPluginPlayed = isPlaygroundShown && playground.isPlaying();
    auto& withoutPresses = leaveOutPresses();

    if (numMutes == 0)
        engine.processAudioWithMidi (outputs, numOutputs, numSamples, isPluginPlayed ? withoutPresses : midi);
    else
        for (int channel = 0; channel < numOutputs; ++channel)
            juce::FloatVectorOperations::clear (outputs[channel], numSamples);

    juce::AudioBuffer<float> output (outputs, numOutputs, numSamples);
    playground.processBlock (output, isPluginPlayed ? midi : withoutPresses);
    samplePreview.addTo (outputs, numOutputs, numSamples);
}

//==============================================================================
void DeviceCallback::handleIncomingMidiMessage (juce::MidiInput* source, const juce::MidiMessage& message)
{
    inbox.add (message);

    juce::MessageManager::callAsync ([target = self, message, input = source != nullptr ? source->getIdentifier() : juce::String()]
    {
        if (target == nullptr)
            return;

        target->heldKeys[input].follow (message);
        target->showMessage (message);
    });
}

void DeviceCallback::releaseKeys (const juce::String& inputIdentifier)
{
    for (const auto& message : heldKeys[inputIdentifier].release())
    {
        inbox.add (message);
        showOnKeyboards (message);
    }
}

void DeviceCallback::showOnKeyboards (const juce::MidiMessage& message)
{
    const juce::ScopedValueSetter<bool> setter (isShowingInput, true);
    keyboardState.processNextMidiEvent (message);
}

void DeviceCallback::showMessage (const juce::MidiMessage& message)
{
    showOnKeyboards (message);

    if (onMidiMessage != nullptr)
        onMidiMessage (message.getDescription());
}

void DeviceCallback::handleNoteOn (juce::MidiKeyboardState*, int channel, int note, float velocity)
{
    if (! isShowingInput)
        inbox.add (juce::MidiMessage::noteOn (channel, note, velocity));
}

void DeviceCallback::handleNoteOff (juce::MidiKeyboardState*, int channel, int note, float velocity)
{
    if (! isShowingInput)
        inbox.add (juce::MidiMessage::noteOff (channel, note, velocity));
}
