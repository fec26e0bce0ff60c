#pragma once

/** Does one thing at a time that takes long, on a thread, while a window shows how far it is and offers "Cancel". Keep it as
    a member: when it goes, the job is stopped and waited for, and nothing is called any more. Message thread. */
class JobWindow
{
public:
    /** Tells the window how far it is, and ends soon when threadShouldExit() says so. */
    using Job = std::function<void (juce::ThreadWithProgressWindow&)>;

    ~JobWindow();

    void run (const juce::String& title, Job, std::function<void (bool isCancelled)> onFinished);
    void stop()    { running.reset(); }

private:
    std::unique_ptr<juce::ThreadWithProgressWindow> running;
};
