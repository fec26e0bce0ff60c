#pragma once

/** Watches this thread while it does an audio thread's work: counts memory taken or freed, locks that may wait and files
    touched. Sees nothing under the sanitisers, which watch the same calls themselves. */
struct AudioThreadGuard
{
    AudioThreadGuard() noexcept;
    ~AudioThreadGuard();

    /** Since the guard was made: the name of the first forbidden call, or null. */
    static const char* getFirstOffence() noexcept;
    static int getNumOffences() noexcept;
};
