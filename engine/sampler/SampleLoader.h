#pragma once

#include "engine/sampler/SampleFile.h"
#include "engine/sampler/SampleRoom.h"

/** Reads sample files on a few threads. All calls come on the message thread. */
class SampleLoader final
{
public:
    SampleLoader() = default;
    ~SampleLoader();

    struct Result
    {
        SampleFile source;
        SampleData::Ptr data;   // null when it can't be read
        bool isLeftOut = false; // because memory is full
    };

    /** Only when the last files have been taken. */
    void start (std::vector<SampleFile>);

    bool isBusy() const noexcept        { return ! results.empty(); }
    bool isFinished() const noexcept    { return isBusy() && numWorkers == 0; }

    /** Waits for the files that are being read and returns what there is; the others are left out when it is cancelled. */
    std::vector<Result> take (bool cancel);

    SampleRoom room;

private:
    void work();

    std::vector<Result> results;
    std::atomic<size_t> next { 0 };
    std::atomic<int> numWorkers { 0 };
    std::atomic<bool> cancelled { false };
    std::vector<std::thread> threads;
};
