#include "dsp/EffectsProcessor.h"

EffectsProcessor::EffectsProcessor (juce::ValueTree instrument) : instrumentState (std::move (instrument)) {}

void EffectsProcessor::prepareEffects (double sampleRate, int blockSize, int numInputChannels, int numOutputChannels)
{
    audioSettings = { sampleRate, blockSize, numInputChannels, numOutputChannels };
}

void EffectsProcessor::processBlock (juce::AudioBuffer<float>&, juce::MidiBuffer&) {}
void EffectsProcessor::loadPreset (juce::ValueTree instrument)    { instrumentState = std::move (instrument); }
void EffectsProcessor::refreshVisualEQFromCurrentPreset() {}
void EffectsProcessor::loadFXPreset (const juce::File&) {}
void EffectsProcessor::saveFXPreset (const juce::File&) {}
float EffectsProcessor::getCurrentOutputLevel() const    { return 1.0f; }
