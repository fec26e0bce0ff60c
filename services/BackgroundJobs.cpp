#include "services/BackgroundJobs.h"

namespace
{
    class JobThread final : public juce::Thread
    {
    public:
        JobThread (const juce::String& name, std::function<void()> jobToRun) : Thread (name), job (std::move (jobToRun))
        {
            startThread();
        }

        ~JobThread() override    { stopThread (-1); }

    private:
        void run() override    { job(); }

        const std::function<void()> job;
    };

    /** Waits for those that still run when the program ends. */
    struct JobThreads final : private juce::DeletedAtShutdown
    {
        ~JobThreads() override    { clearSingletonInstance(); }

        std::vector<std::unique_ptr<JobThread>> all;

        JUCE_DECLARE_SINGLETON_SINGLETHREADED_MINIMAL_INLINE (JobThreads)
    };
}

void BackgroundJobs::launch (const juce::String& threadName, std::function<Completion (const ShouldStop&)> job)
{
    auto& threads = JobThreads::getInstance()->all;
    std::erase_if (threads, [] (const auto& thread) { return ! thread->isThreadRunning(); });

    threads.push_back (std::make_unique<JobThread> (threadName, [job = std::move (job), stop = isStopped]
    {
        auto* thread = juce::Thread::getCurrentThread();
        const auto shouldStop = [stop, thread] { return *stop || thread->threadShouldExit(); };

        if (auto completion = job (shouldStop); ! shouldStop())
        {
            juce::MessageManager::callAsync ([stop, completion = std::move (completion)]
            {
                if (! *stop)
                    completion();
            });
        }
    }));
}
