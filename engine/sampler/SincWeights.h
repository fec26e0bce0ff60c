#pragma once

/** Weights for reading a sound between its frames: a windowed sinc over 8 frames. */
class SincWeights final
{
public:
    static constexpr int numTaps = 8, tapsBefore = 3; // the frame at the position itself is the fourth
    static constexpr int phaseBits = 10, numPhases = 1 << phaseBits;

    /** Made at the first call, which must not come from the audio thread. The higher a sound is played, the more of its
        treble must go, lest it folds back; so there are a few sets. */
    static const SincWeights& forStep (double framesPerSample) noexcept;

    const float* getMono (juce::uint32 phase) const noexcept       { return mono[phase]; }
    const float* getStereo (juce::uint32 phase) const noexcept     { return stereo[phase]; } // each weight twice

private:
    explicit SincWeights (double cutoff);

    alignas (64) float mono[numPhases][numTaps];
    alignas (64) float stereo[numPhases][2 * numTaps];
};
