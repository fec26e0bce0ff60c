#pragma once

#include "dsp/visualeq/DynamicEQ.h"
#include "dsp/visualeq/GraphicEQ.h"
#include "dsp/visualeq/MultibandDynamics.h"
#include "dsp/visualeq/ParametricEQ.h"
#include "dsp/visualeq/SpectrumAnalyzer.h"
#include "dsp/visualeq/TransientShaper.h"

#include <memory>

namespace Vantrel::DSP
{

class VisualEQSections;

/** The sound of the Visual EQ.

    What is public here are settings. processBlock takes them over at the start of a block and moves to them
    within 20 ms, with the memory of its filters kept; bands that did not change sound on undisturbed.
*/
class VisualEQProcessor
{
public:
    VisualEQProcessor();
    ~VisualEQProcessor();

    /** Not on the audio thread. Takes the lock: don't hold it. */
    void prepare (double sampleRate, int blockSize);

    /** Forgets the sound and the spectra, keeps all settings. From any thread; takes effect with the next block. */
    void reset() noexcept;

    /** Audio thread. Mono or stereo, of any length; further channels pass untouched. */
    void processBlock (juce::AudioBuffer<float>& buffer) noexcept;

    /** Message thread. Takes a preset's "visualEQState" node; an invalid one means flat bands. Takes the lock: don't hold it.
        Unless it is told the preset's switch, the state's own one counts. */
    void loadState (const juce::ValueTree& state, std::optional<bool> isSwitchedOn = {});

    /** Hold it while you change any setting below (message thread). Only the message thread changes them, so it may
        read them without. The audio thread never waits: finding it taken, it plays on with the settings it has. */
    juce::SpinLock lock;

    std::atomic<bool> enabled { true };

    enum Mode
    {
        parametricOnly,
        graphicOnly,
        dynamicOnly,
        multibandOnly,
        transientOnly,
        allActive
    };

    int processingMode = parametricOnly;
    bool parametricActive = true;
    bool graphicActive = false;
    bool dynamicActive = false;
    bool multibandActive = false;
    bool transientActive = false;
    bool analyserActive = true; // feeds both analysers

    ParametricEQ parametricEQ;
    GraphicEQ graphicEQ;
    std::vector<DynamicEQBandParameters> dynamicEQ;
    MultibandParameters multibandDynamics;
    TransientShaperParameters transientShaper;

    SpectrumAnalyzer preAnalyzer;  // before the sections
    SpectrumAnalyzer postAnalyzer; // after them

private:
    juce::SpinLock playing; // held for a whole block; prepare waits for its end
    std::unique_ptr<VisualEQSections> sections;
    std::atomic<bool> resetRequested { false };

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (VisualEQProcessor)
};

} // namespace Vantrel::DSP
