#include "export/ProcessRunner.h"
#include "tests/support/Messages.h"

#if ! JUCE_WINDOWS

class ProcessRunnerTests final : public juce::UnitTest
{
public:
    ProcessRunnerTests() : UnitTest ("External programs", "export") {}

    void runTest() override
    {
        beginTest ("more output than a pipe holds arrives whole, with the exit code and errors");

        const auto loud = run ("yes 0123456789 | head -n 50000; echo last >&2; exit 3", 20000);
        expectEquals (loud.output.length(), 50000 * 11 + 5);
        expect (loud.output.endsWith ("last\n"));
        expectEquals (loud.exitCode, 3);
        expect (! loud.succeeded());

        beginTest ("arguments reach the program as they are");
        const juce::String cyrillic (juce::CharPointer_UTF8 ("\xd0\xad\xd1\x85\xd0\xbe"));
        expectEquals (runProcess ({ "/usr/bin/printf", "%s|", "a b", "\"$HOME\"", cyrillic }, 5000).output,
                      "a b|\"$HOME\"|" + cyrillic + "|");

        beginTest ("a program that is missing, silent, unwanted or leaves others behind never holds up the export");

        expect (! runProcess ({ "/usr/bin/no-such-program" }, 5000).hasStarted);

        const auto marker = juce::File::createTempFile ("marker");
        const auto child = "(while sleep 0.05; do echo >> " + marker.getFullPathName().quoted() + "; done) & "; // holds the pipe

        const auto silent = run (child + "wait", 200);
        expect (silent.hasStarted && silent.hasTimedOut);

        const auto unwanted = runProcess ({ "/bin/sh", "-c", child + "wait" }, 20000, [] { return true; });
        expect (unwanted.wasStopped && ! unwanted.succeeded());

        expect (run (child + "echo done", 20000).succeeded());

        expect (runMessagesUntil ([&]
        {
            const auto size = marker.getSize();
            juce::Thread::sleep (500);
            return marker.getSize() == size;
        }), "a child has survived");
    }

private:
    static ProcessResult run (const juce::String& script, int timeoutMs)    { return runProcess ({ "/bin/sh", "-c", script }, timeoutMs); }
};

static ProcessRunnerTests processRunnerTests;

#endif
