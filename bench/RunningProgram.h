#pragma once

#if JUCE_LINUX

#include <csignal>
#include <sys/wait.h>
#include <unistd.h>

/** The real program beside this one, as a new user starts it. */
class RunningProgram
{
public:
    RunningProgram()
    {
        home.createDirectory();
        const auto program = juce::File::getSpecialLocation (juce::File::currentExecutableFile)
                                 .getSiblingFile ("Vantrel")
                                 .getFullPathName();
        startMs = juce::Time::getMillisecondCounterHiRes();
        process = fork();

        if (process == 0)
        {
            setenv ("HOME", home.getFullPathName().toRawUTF8(), 1);
            setenv ("XDG_CONFIG_HOME", home.getChildFile (".config").getFullPathName().toRawUTF8(), 1);
            std::freopen ("/dev/null", "w", stdout);
            std::freopen ("/dev/null", "w", stderr);
            execl (program.toRawUTF8(), program.toRawUTF8(), nullptr);
            _exit (1);
        }
    }

    ~RunningProgram()
    {
        kill (process, SIGTERM);
        waitpid (process, nullptr, 0);
        home.deleteRecursively();
    }

    double getAgeMs() const    { return juce::Time::getMillisecondCounterHiRes() - startMs; }

    /** A file that the system keeps about the process. */
    juce::StringArray readStatus (const char* fileName) const
    {
        juce::FileInputStream stream { juce::File ("/proc/" + juce::String (process)).getChildFile (fileName) };
        return juce::StringArray::fromLines (stream.openedOk() ? stream.readEntireStreamAsString() : juce::String());
    }

private:
    const juce::File home = juce::File::createTempFile ("home");
    double startMs = 0.0;
    pid_t process = -1;
};

#endif
