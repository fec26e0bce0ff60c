#include "plugin/FrameworkShutdown.h"

#include <juce_events/juce_events.h>

#if JUCE_LINUX || JUCE_BSD

namespace
{
    /** The framework deletes the youngest of these first, so each call replaces it. */
    struct FirstToGo final : juce::DeletedAtShutdown
    {
        ~FirstToGo() override
        {
            if (youngest != this)
                return;

            youngest = nullptr;
            juce::MessageManager::getInstance()->setCurrentThreadAsMessageThread();
        }

        static inline FirstToGo* youngest = nullptr;
    };
}

void prepareFrameworkShutdown()    { delete std::exchange (FirstToGo::youngest, new FirstToGo()); }

#else

void prepareFrameworkShutdown() {}

#endif
