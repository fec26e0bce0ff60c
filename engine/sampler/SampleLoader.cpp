#include "engine/sampler/SampleLoader.h"

SampleLoader::~SampleLoader()
{
    take (true);
}

void SampleLoader::start (std::vector<SampleFile> files)
{
    jassert (! isBusy());

    for (auto& file : files)
        results.push_back ({ std::move (file), {} });

    next = 0;
    cancelled = false;
    numWorkers = (int) juce::jmin (results.size(), (size_t) juce::jlimit (1, 4, juce::SystemStats::getNumCpus()));

    for (int i = 0; i < numWorkers; ++i)
        threads.emplace_back ([this] { work(); });
}

void SampleLoader::work()
{
    for (size_t i; ! cancelled && (i = next++) < results.size();)
        results[i].data = results[i].source.read (cancelled);

    --numWorkers;
}

std::vector<SampleLoader::Result> SampleLoader::take (bool cancel)
{
    cancelled = cancel;

    for (auto& thread : threads)
        thread.join();

    threads.clear();
    auto done = std::exchange (results, {});

    if (cancel) // an unfinished file looks like a broken one
        std::erase_if (done, [] (const Result& result) { return result.data == nullptr; });

    return done;
}
