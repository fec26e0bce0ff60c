#pragma once

/** Weights for reading a sound between its frames: a windowed sinc over 8 frames, and over more when the sound is played
    far above its root. */
class SincWeights final
{
public:
    static constexpr int finestPhaseBits = 10, mostTaps = 64;

    /** Made at the first call, which must not come from the audio thread. The higher a sound is played, the more of its
        treble must go, lest it folds back; so there are several sets. */
    static const SincWeights& forStep (double framesPerSample) noexcept;

    /** For a position's 32 bits behind the point. Aligned to 16 bytes. */
    const float* get (juce::uint32 fraction) const noexcept    { return weights.data() + (fraction >> (32 - phaseBits)) * (size_t) numTaps; }

    const int numTaps;    // a multiple of 4
    const int tapsBefore; // the frame at the position itself
    const int phaseBits;

private:
    SincWeights (double highestStep, int taps, double cutoff);
    SincWeights (double highestStep, int taps);

    const double upToStep;
    std::vector<float> weights;
};
