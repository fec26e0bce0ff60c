#pragma once

#include <csignal>
#include <sys/resource.h>

/** As long as it lives, no file of this process or its children grows beyond a size: writes fail as on a full disk. */
class FullDisk
{
public:
    explicit FullDisk (juce::int64 largestFile)
    {
        getrlimit (RLIMIT_FSIZE, &before);
        const rlimit limit { (rlim_t) largestFile, before.rlim_max };
        setrlimit (RLIMIT_FSIZE, &limit);
    }

    ~FullDisk()
    {
        setrlimit (RLIMIT_FSIZE, &before);
        std::signal (SIGXFSZ, oldHandler);
    }

private:
    rlimit before {};
    void (*const oldHandler) (int) = std::signal (SIGXFSZ, SIG_IGN);
};
