#pragma once

#include <vector>

/** One cycle of each waveform, with only as many harmonics as fit below half the sample rate. All start at 0 and rise, so
    that their fundamentals add up. */
class Wavetables
{
public:
    static constexpr int sizeLog2 = 13, size = 1 << sizeLog2; // points of a cycle; one more repeats the first

    /** Message thread at first: computes the tables. */
    static const Wavetables& get();

    const float* getSine() const noexcept                               { return sine.data(); }

    /** For a tone of up to this many cycles a sample. Peaks are 1, but for the ripples of the last harmonics. */
    const float* getSaw (float cyclesPerSample) const noexcept          { return saws.data() + getOffset (cyclesPerSample); }
    const float* getTriangle (float cyclesPerSample) const noexcept     { return triangles.data() + getOffset (cyclesPerSample); }

private:
    Wavetables();
    static size_t getOffset (float cyclesPerSample) noexcept;

    std::vector<float> sine, saws, triangles;
};
