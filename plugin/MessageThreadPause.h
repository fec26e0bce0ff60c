#pragma once

#include <juce_events/juce_events.h>

#include <optional>

/** A base class for what a host may delete on another thread than the message thread: on Linux a plug-in has one to
    itself unless the host lends its own. That thread waits from pauseMessageThread on until this base goes, which is
    after all members and all later bases, with their timers and pending updates. */
class MessageThreadPause
{
protected:
    /** Call it first in the destructor. */
    void pauseMessageThread()
    {
       #if JUCE_LINUX || JUCE_BSD
        if (! juce::MessageManager::existsAndIsLockedByCurrentThread())
            pause.emplace();
       #endif
    }

private:
    std::optional<juce::MessageManagerLock> pause;
};
