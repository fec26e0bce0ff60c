#include "tests/support/Messages.h"

void runMessages (int milliseconds)
{
    // By a timer, not by the clock: however busy the machine is, the timers that were due before it have then had their turn.
    auto isDue = false;
    juce::Timer::callAfterDelay (milliseconds, [&isDue] { isDue = true; });

    while (! isDue)
        juce::MessageManager::getInstance()->runDispatchLoopUntil (1);

    runPendingMessages();
}

bool runMessagesUntil (const std::function<bool()>& condition, int timeoutMs)
{
    const auto end = juce::Time::getMillisecondCounterHiRes() + timeoutMs;

    while (! condition())
    {
        if (juce::Time::getMillisecondCounterHiRes() > end)
            return false;

        juce::MessageManager::getInstance()->runDispatchLoopUntil (2);
    }

    return true;
}

void runPendingMessages()
{
    constexpr int generations = 3;

    for (int i = 0; i < generations; ++i)
    {
        const auto hasArrived = std::make_shared<bool> (false);
        juce::MessageManager::callAsync ([hasArrived] { *hasArrived = true; });

        while (! *hasArrived && juce::MessageManager::getInstance()->runDispatchLoopUntil (1)) {}
    }
}
