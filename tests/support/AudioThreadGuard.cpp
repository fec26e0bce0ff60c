#include "tests/support/AudioThreadGuard.h"

namespace
{
    struct Watch
    {
        bool isOn = false;
        int offences = 0;
        const char* first = nullptr;
    };

    thread_local constinit Watch watch;

   #if JUCE_LINUX && ! VANTREL_SANITIZED
    #define VANTREL_WATCHES_CALLS 1

    void note (const char* call) noexcept
    {
        if (! watch.isOn)
            return;

        if (watch.offences++ == 0)
            watch.first = call;
    }
   #endif
}

AudioThreadGuard::AudioThreadGuard() noexcept                   { watch = { true, 0, nullptr }; }
AudioThreadGuard::~AudioThreadGuard()                           { watch.isOn = false; }
const char* AudioThreadGuard::getFirstOffence() noexcept        { return watch.first; }
int AudioThreadGuard::getNumOffences() noexcept                 { return watch.offences; }

#if VANTREL_WATCHES_CALLS

#include <dlfcn.h>
#include <pthread.h>

// The program's own functions take precedence over those of the C library, also for operator new and std::mutex.
extern "C"
{
    void* __libc_malloc (size_t);
    void* __libc_calloc (size_t, size_t);
    void* __libc_realloc (void*, size_t);
    void* __libc_memalign (size_t, size_t);
    void __libc_free (void*);

    void* malloc (size_t size)                              { note ("malloc"); return __libc_malloc (size); }
    void* calloc (size_t number, size_t size)               { note ("calloc"); return __libc_calloc (number, size); }
    void* realloc (void* old, size_t size)                  { note ("realloc"); return __libc_realloc (old, size); }
    void* aligned_alloc (size_t alignment, size_t size)     { note ("aligned_alloc"); return __libc_memalign (alignment, size); }

    void free (void* memory)
    {
        if (memory != nullptr)
            note ("free");

        __libc_free (memory);
    }

    int pthread_mutex_lock (pthread_mutex_t* mutex)
    {
        static const auto original = (int (*) (pthread_mutex_t*)) dlsym (RTLD_NEXT, "pthread_mutex_lock");
        note ("pthread_mutex_lock");
        return original (mutex);
    }

    ssize_t read (int file, void* bytes, size_t size)
    {
        static const auto original = (ssize_t (*) (int, void*, size_t)) dlsym (RTLD_NEXT, "read");
        note ("read");
        return original (file, bytes, size);
    }

    ssize_t write (int file, const void* bytes, size_t size)
    {
        static const auto original = (ssize_t (*) (int, const void*, size_t)) dlsym (RTLD_NEXT, "write");
        note ("write");
        return original (file, bytes, size);
    }
}

#endif
