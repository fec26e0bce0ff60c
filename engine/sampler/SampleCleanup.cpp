#include "engine/sampler/SampleCleanup.h"

#include "engine/sampler/SampleData.h"
#include "services/SystemMemory.h"

static constexpr juce::int64 leastBytes = 32 << 20;

SampleCleanup::~SampleCleanup()
{
    if (! juce::JUCEApplicationBase::isStandaloneApp()) // a program that ends gives everything back anyway
        run();
}

void SampleCleanup::run()
{
    if (SampleData::numFreedBytes < leastBytes)
        return;

    SampleData::numFreedBytes = 0;
    worker->start();
}

SampleCleanup::Worker::~Worker()
{
    if (thread.joinable())
        thread.join();
}

void SampleCleanup::Worker::start()
{
    const std::scoped_lock lock (mutex);
    isWanted = true;

    if (std::exchange (isWorking, true))
        return;

    if (thread.joinable())
        thread.join(); // it has nothing left to do

    thread = std::thread ([this] { work(); });
}

void SampleCleanup::Worker::work()
{
    for (;;)
    {
        {
            const std::scoped_lock lock (mutex);
            isWorking = std::exchange (isWanted, false);

            if (! isWorking)
                return;
        }

        returnFreedMemory();
    }
}
