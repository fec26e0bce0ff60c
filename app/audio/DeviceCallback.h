#pragma once

#include "app/audio/HeldKeys.h"
#include "app/audio/PlaybackClock.h"
#include "app/audio/SamplePreviewManager.h"
#include "engine/MidiInbox.h"
#include "export/playground/PlaygroundEngine.h"

class AudioModuleManager;

/** Plays the instrument, the Playground and the sample preview through the audio device, with the notes of every MIDI input and
    of the keyboards on the screen.
*/
class DeviceCallback final : public juce::AudioIODeviceCallback,
                             public juce::MidiInputCallback,
                             private juce::MidiKeyboardState::Listener
{
public:
    DeviceCallback (juce::AudioDeviceManager&, juce::MidiKeyboardState&, AudioModuleManager&);
    ~DeviceCallback() override;

    void start();

    /** After this no other thread is in here. */
    void stop();

    /** The instrument is silent while one of these exists; the others go on playing. Message thread. */
    class InstrumentMute
    {
    public:
        explicit InstrumentMute (DeviceCallback&);
        ~InstrumentMute()    { --owner.numMutes; }

    private:
        DeviceCallback& owner;
        JUCE_DECLARE_NON_COPYABLE (InstrumentMute)
    };

    /** Called on the message thread, with the last message in words. */
    std::function<void (juce::String)> onMidiMessage;

    /** For a MIDI input that is gone: what is still down there ends. Message thread. */
    void releaseKeys (const juce::String& inputIdentifier);

    PlaybackClock clock;
    SamplePreviewManager samplePreview;
    PlaygroundEngine playground;

    /** Meanwhile a plug-in that is loaded there plays the keys alone. */
    std::atomic<bool> isPlaygroundShown { false };

    void audioDeviceAboutToStart (juce::AudioIODevice*) override;
    void audioDeviceStopped() override;
    void audioDeviceIOCallbackWithContext (const float* const* inputs, int numInputs, float* const* outputs, int numOutputs, int numSamples,
                                           const juce::AudioIODeviceCallbackContext&) override;
    void handleIncomingMidiMessage (juce::MidiInput*, const juce::MidiMessage&) override;

private:
    juce::MidiBuffer& leaveOutPresses();
    void showMessage (const juce::MidiMessage&);
    void showOnKeyboards (const juce::MidiMessage&);

    void handleNoteOn (juce::MidiKeyboardState*, int channel, int note, float velocity) override;
    void handleNoteOff (juce::MidiKeyboardState*, int channel, int note, float velocity) override;

    juce::AudioDeviceManager& devices;
    juce::MidiKeyboardState& keyboardState;
    AudioModuleManager& engine;

    std::atomic<int> numMutes { 0 };
    std::atomic<double> sampleRate { 44100.0 };
    MidiInbox inbox;
    juce::MidiBuffer midi, releases; // audio thread
    std::map<juce::String, HeldKeys> heldKeys; // of each MIDI input; message thread
    bool isShowingInput = false; // message thread: these notes have been played already

    JUCE_DECLARE_WEAK_REFERENCEABLE (DeviceCallback)
    juce::WeakReference<DeviceCallback> self { this }; // made here, since MIDI threads only copy it
};
