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

    /** While it lives, assertions in these source files of the framework are neither shown nor counted. */
    struct ScopedTolerance
    {
        explicit ScopedTolerance (std::initializer_list<const char*> fileNames);
        ~ScopedTolerance();

        const std::vector<const char*> files;
    };

private:
    int overflow (int character) override;

    std::streambuf* const console;
    std::mutex mutex;
    std::string line;
    std::atomic<int> numAssertions { 0 };
};
