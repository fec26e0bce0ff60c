#pragma once

#include <iostream>
#include <mutex>

/** Counts failed assertions. They go to the error stream only, those of a loaded plug-in's copy of the framework too. */
class AssertionWatch final : private std::streambuf
{
public:
    AssertionWatch();
    ~AssertionWatch() override;

    int getNumAssertions() const    { return numAssertions; }

    /** While it lives, assertions in one source file of the framework are neither shown nor counted. */
    struct ScopedTolerance
    {
        explicit ScopedTolerance (const char* fileName);
        ~ScopedTolerance();
    };

private:
    int overflow (int character) override;

    std::streambuf* const console;
    std::mutex mutex;
    std::string line;
    std::atomic<int> numAssertions { 0 };
};
