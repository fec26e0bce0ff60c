#include "app/dialogs/DebugInfo.h"

#include "engine/AudioModuleManager.h"

static juce::String describeAudio (juce::AudioDeviceManager& devices)
{
    auto* device = devices.getCurrentAudioDevice();
    juce::String text;

    text << "=== AUDIO SYSTEM ===\n"
         << "Audio Device: " << (device != nullptr ? devices.getCurrentAudioDeviceType() : "None") << "\n"
         << "Sample Rate: " << (device != nullptr ? device->getCurrentSampleRate() : 0.0) << " Hz\n"
         << "Buffer Size: " << (device != nullptr ? device->getCurrentBufferSizeSamples() : 0) << " samples\n"
         << "Output Channels: " << (device != nullptr ? device->getOutputChannelNames().size() : 0) << "\n"
         << "Input Channels: " << (device != nullptr ? device->getInputChannelNames().size() : 0) << "\n\n";

    return text;
}

static juce::String describeMidi (const juce::AudioDeviceManager& devices)
{
    juce::String text;
    text << "=== MIDI SYSTEM ===\nMIDI Inputs Available:\n";

    for (const auto& input : juce::MidiInput::getAvailableDevices())
        text << "  - " << input.name << " (" << input.identifier << ") "
             << (devices.isMidiInputDeviceEnabled (input.identifier) ? "[ENABLED]" : "[DISABLED]") << "\n";

    text << "\nMIDI Outputs Available:\n";

    for (const auto& output : juce::MidiOutput::getAvailableDevices())
        text << "  - " << output.name << " (" << output.identifier << ")\n";

    return text;
}

static juce::String describePreset (const PresetParameters& preset)
{
    juce::String text;
    text << "Current Preset: " << preset.getPresetName() << "\nNumber of Layers: " << preset.getNumLayers() << "\n";

    for (int i = 0; i < preset.getNumLayers(); ++i)
    {
        const auto& layer = *preset.getLayerParameters (i);
        text << "  Layer " << i << ": " << layer.getLayerName() << " - " << layer.getNumSamples() << " samples\n";

        for (int j = 0; j < layer.getNumSamples(); ++j)
            text << "    Sample " << j << ": " << layer.getSampleParameters (j)->getSampleName()
                 << " (Root: " << layer.getSampleParameters (j)->getRootNote() << ")\n";
    }

    return text;
}

juce::String createDebugInfo (juce::AudioDeviceManager& devices, const AudioModuleManager& engine)
{
    static constexpr const char* modules[] { "Sampler", "Synth", "Hybrid", "Effects" };
    const auto* preset = engine.instrumentParameters.getCurrentPreset();

    return describeAudio (devices) + describeMidi (devices)
         + "\n=== AUDIO MODULE MANAGER ===\nActive Module: " + modules[engine.getModuleType()] + "\n"
         + (preset != nullptr ? describePreset (*preset) : "No current preset loaded\n")
         + "\n=== SOFTWARE KEYBOARD ===\nMIDI Keyboard State Notes: Active\n";
}
