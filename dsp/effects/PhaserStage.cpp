#include "dsp/effects/PhaserStage.h"

#include "dsp/effects/MixedStage.h"

namespace juce::dsp
{

void PhaserStage::prepare (double newSampleRate)
{
    sampleRate = newSampleRate;
    centreOctave.prepare (sampleRate);
    phaser.setMix (1.0f);
    phaser.prepare ({ sampleRate, (uint32) maxPieceSize, 2 });
}

void PhaserStage::setParameters (const PhaserParameters& p, bool atOnce) noexcept
{
    phaser.setRate (jlimit (0.1f, 10.0f, p.rate));
    phaser.setDepth (jlimit (0.0f, 1.0f, p.depth * 0.01f));
    phaser.setFeedback (jlimit (-0.99f, 0.99f, p.feedback * 0.01f)); // at 1 it would grow for ever
    centreOctave.set (std::log2 (jlimit (20.0f, 20000.0f, p.centreFrequency)), atOnce);
}

void PhaserStage::process (float* left, float* right, int numSamples) noexcept
{
    centreOctave.advance (numSamples);
    phaser.setCentreFrequency (jmin (std::exp2 (centreOctave.get()), (float) (0.49 * sampleRate)));

    float* const channels[] { left, right };
    AudioBlock<float> block (channels, 2, (size_t) numSamples);
    phaser.process (ProcessContextReplacing<float> (block));
}

} // namespace juce::dsp
