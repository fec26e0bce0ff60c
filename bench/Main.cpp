#include "bench/Bench.h"

#include <iostream>

namespace
{
    std::vector<Benchmark*>& all()
    {
        static std::vector<Benchmark*> benchmarks;
        return benchmarks;
    }
}

Benchmark::Benchmark (juce::String benchmarkName, juce::String valueUnit, std::function<double()> measureOnce, int numRuns)
    : name (std::move (benchmarkName)), unit (std::move (valueUnit)), measure (std::move (measureOnce)), runs (numRuns)
{
    all().push_back (this);
}

double Benchmark::milliseconds (int calls, const std::function<void()>& work)
{
    const auto start = juce::Time::getMillisecondCounterHiRes();

    for (int i = 0; i < calls; ++i)
        work();

    return (juce::Time::getMillisecondCounterHiRes() - start) / calls;
}

double Benchmark::residentBytes()
{
    const auto pages = juce::File ("/proc/self/statm").loadFileAsString().fromFirstOccurrenceOf (" ", false, false).getDoubleValue();
    return pages * juce::SystemStats::getPageSize();
}

double Benchmark::percentOfCore (double sampleRate, int samplesPerCall, int calls, const std::function<void()>& work)
{
    return 100.0 * milliseconds (calls, work) / (1000.0 * samplesPerCall / sampleRate);
}

/** vantrel-bench [PREFIX]: only the measures whose names begin so. */
int main (int argc, char* argv[])
{
    juce::ScopedJuceInitialiser_GUI gui;
    const juce::String prefix (argc > 1 ? argv[1] : "");
    std::sort (all().begin(), all().end(), [] (auto* a, auto* b) { return a->name < b->name; });

    for (auto* benchmark : all())
    {
        if (! benchmark->name.startsWith (prefix))
            continue;

        std::vector<double> values;

        for (int i = 0; i < benchmark->runs; ++i)
            values.push_back (benchmark->measure());

        std::nth_element (values.begin(), values.begin() + (int) values.size() / 2, values.end());
        std::cout << benchmark->name << "\t" << values[values.size() / 2] << "\t" << benchmark->unit << std::endl;
    }

    return 0;
}
