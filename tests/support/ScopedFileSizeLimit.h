#pragma once

#include <csignal>
#include <sys/resource.h>

/** As a disk that gets full: files can't grow beyond this. */
struct ScopedFileSizeLimit
{
    explicit ScopedFileSizeLimit (rlim_t bytes)
    {
        getrlimit (RLIMIT_FSIZE, &oldLimit);
        auto limit = oldLimit;
        limit.rlim_cur = bytes;
        setrlimit (RLIMIT_FSIZE, &limit);
    }

    ~ScopedFileSizeLimit()
    {
        setrlimit (RLIMIT_FSIZE, &oldLimit);
        std::signal (SIGXFSZ, oldHandler);
    }

    rlimit oldLimit {};
    void (*oldHandler) (int) = std::signal (SIGXFSZ, SIG_IGN); // the write then fails instead of ending the program
};
