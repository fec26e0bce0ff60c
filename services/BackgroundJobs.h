#pragma once

/** Work that may wait long, each piece on a thread of its own. Message thread.

    Keep it as a member: when it goes, its jobs are told to stop and their results are dropped. Nobody waits for them
    before the program ends, so a job works on its own copies.
*/
class BackgroundJobs
{
public:
    using ShouldStop = std::function<bool()>;

    BackgroundJobs() = default;
    ~BackgroundJobs()    { *isStopped = true; }

    /** Runs work (shouldStop) on a new thread, then onDone (its result) on the message thread. */
    template <typename Work, typename OnDone>
    void start (const juce::String& threadName, Work work, OnDone onDone)
    {
        launch (threadName, [work, onDone] (const ShouldStop& shouldStop) -> Completion
        {
            return [onDone, result = work (shouldStop)] { onDone (result); };
        });
    }

private:
    using Completion = std::function<void()>;

    void launch (const juce::String& threadName, std::function<Completion (const ShouldStop&)>);

    const std::shared_ptr<std::atomic<bool>> isStopped = std::make_shared<std::atomic<bool>> (false);

    JUCE_DECLARE_NON_COPYABLE (BackgroundJobs)
};
