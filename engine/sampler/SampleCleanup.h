#pragma once

/** Gives the memory of dropped sounds back to the system, which the C library would keep. Whoever holds sounds has one as
    its first member, so that it goes after them. Message thread.
*/
class SampleCleanup
{
public:
    ~SampleCleanup();

    /** In the background, when it is worth the while. */
    void run();

private:
    /** One for all instruments of a process. It ends with the last of them: a host may then unload this code. */
    class Worker
    {
    public:
        ~Worker();
        void start();

    private:
        void work();

        std::mutex mutex;
        std::thread thread;
        bool isWorking = false, isWanted = false;
    };

    juce::SharedResourcePointer<Worker> worker;
};
