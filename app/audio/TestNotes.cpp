#include "app/audio/TestNotes.h"

#include "engine/AudioModuleManager.h"
#include "model/IDs.h"

static constexpr int channel = 1, lengthMs = 500;

TestNotes::TestNotes (AudioModuleManager& engineToPlay, juce::MidiKeyboardState& keyboards)
    : engine (engineToPlay), keyboardState (keyboards)
{
}

void TestNotes::play (int note, float velocity)
{
    if (auto* preset = engine.instrumentParameters.getCurrentPreset())
        preset->getPresetState().setProperty (IDs::synthEnabled, true, nullptr);

    engine.tryOut (AudioModuleManager::synthModule);
    keyboardState.noteOn (channel, note, velocity);

    juce::Timer::callAfterDelay (lengthMs, [self = juce::WeakReference<TestNotes> (this), note]
    {
        if (self != nullptr)
            self->keyboardState.noteOff (channel, note, 0.0f);
    });
}

void TestNotes::stop()    { engine.tryOut (AudioModuleManager::samplerModule); }
