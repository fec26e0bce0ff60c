#include "tests/support/Messages.h"

void runMessages (int milliseconds)
{
    juce::MessageManager::getInstance()->runDispatchLoopUntil (milliseconds);
    runPendingMessages(); // on a busy machine the time may have passed without any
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
