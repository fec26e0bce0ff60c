#pragma once

/** How an external program ended, and all that it printed. */
struct ProcessResult
{
    bool succeeded() const    { return hasStarted && ! hasTimedOut && ! wasStopped && exitCode == 0; }

    bool hasStarted = false, hasTimedOut = false, wasStopped = false;
    int exitCode = -1;
    juce::String output;
};

/** Runs a program, without a shell, and waits for it; not for the message thread. Its output is read all the while, since
    a full pipe would stop it. When it ends, takes longer than the time limit or shouldStop says so, whatever it has
    started itself ends with it. onLine gets each line that isn't blank as soon as it is complete. Where hasProgressed is
    given, it is asked when the time is up, and may grant the same time again. */
ProcessResult runProcess (const juce::StringArray& arguments, int timeoutMs, const std::function<bool()>& shouldStop = {},
                          const std::function<void (const juce::String&)>& onLine = {},
                          const std::function<bool()>& hasProgressed = {});
