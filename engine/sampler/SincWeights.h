#pragma once

/** Weights for reading a sound between its frames: a windowed sinc over 8 frames where it is played as it is, and over more
    where it is played higher or lower. */
class SincWeights final
{
public:
    static constexpr int finestPhaseBits = 10, mostTaps = 80;

    /** Made at the first call, which must not come from the audio thread. The higher a sound is played, the more of its
        treble must go, lest it folds back; so there are several sets. */
    static const SincWeights& forStep (double framesPerSample) noexcept;

    /** For a position's 32 bits behind the point. Aligned to 16 bytes. */
    const float* get (juce::uint32 fraction) const noexcept
    {
        return weights.data() + (fraction >> (32 - phaseBits)) * (size_t) numTaps;
    }

    const int numTaps;    // a multiple of 4
    const int tapsBefore; // the frame at the position itself
    const int phaseBits;

private:
    SincWeights (double highestStep, int taps, double cutoff);
    static std::vector<SincWeights> createSets();

    const double upToStep;
    std::vector<float> weights;
};
