#pragma once

/** A measure that vantrel-bench offers. Make a static one in a source file of this folder:

        static Benchmark knob { "controls/knob", "ms", [] { return Benchmark::milliseconds (100, [&] { paint(); }); } };

    The function is run several times; the median counts.
*/
struct Benchmark
{
    Benchmark (juce::String benchmarkName, juce::String valueUnit, std::function<double()> measureOnce, int numRuns = 5);

    /** Time of one call, from a loop of this many. */
    static double milliseconds (int calls, const std::function<void()>& work);

    /** Share of one core, in per cent, that a processor takes whose call makes this many samples. */
    static double percentOfCore (double sampleRate, int samplesPerCall, int calls, const std::function<void()>& work);

    /** The memory that this process holds now. */
    static double residentBytes();

    juce::String name, unit;
    std::function<double()> measure;
    int runs;
};
