#pragma once

class AudioModuleManager;

/** What support asks for: devices, engine and samples, as text. */
juce::String createDebugInfo (juce::AudioDeviceManager&, const AudioModuleManager&);
