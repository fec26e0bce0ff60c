#include "export/ProcessRunner.h"

#include "services/TextDecoding.h"

#if JUCE_WINDOWS
 #include <windows.h>
#else
 #include <csignal>
 #include <fcntl.h>
 #include <poll.h>
 #include <spawn.h>
 #include <sys/wait.h>
 #include <unistd.h>

extern char** environ;
#endif

namespace
{
    constexpr int pollMs = 20;

#if JUCE_WINDOWS

    juce::String quote (const juce::String& argument)
    {
        juce::String result ("\"");
        int backslashes = 0;

        for (auto rest = argument.getCharPointer(); ! rest.isEmpty();)
        {
            const auto character = rest.getAndAdvance();

            if (character == '"')
                result << juce::String::repeatedString ("\\", backslashes + 1); // those before a quote count double

            backslashes = character == '\\' ? backslashes + 1 : 0;
            result << juce::String::charToString (character);
        }

        return result + juce::String::repeatedString ("\\", backslashes) + "\"";
    }

    /** A program with all its children, which a job object holds together. */
    class ProcessGroup
    {
    public:
        explicit ProcessGroup (const juce::StringArray& arguments)
        {
            SECURITY_ATTRIBUTES inherited { sizeof (inherited), nullptr, TRUE };
            HANDLE writeEnd = nullptr;

            if (! CreatePipe (&readEnd, &writeEnd, &inherited, 0))
                return;

            SetHandleInformation (readEnd, HANDLE_FLAG_INHERIT, 0);

            juce::StringArray quoted;

            for (const auto& argument : arguments)
                quoted.add (quote (argument));

            auto commandLine = quoted.joinIntoString (" ");
            STARTUPINFOW startup {};
            startup.cb = sizeof (startup);
            startup.dwFlags = STARTF_USESTDHANDLES;
            startup.hStdOutput = startup.hStdError = writeEnd;

            if (CreateProcessW (nullptr, const_cast<wchar_t*> (commandLine.toWideCharPointer()), nullptr, nullptr, TRUE,
                                CREATE_NO_WINDOW | CREATE_SUSPENDED, nullptr, nullptr, &startup, &process))
            {
                job = CreateJobObjectW (nullptr, nullptr);
                AssignProcessToJobObject (job, process.hProcess);
                ResumeThread (process.hThread);
            }

            CloseHandle (writeEnd);
        }

        ~ProcessGroup()
        {
            for (auto handle : { readEnd, process.hThread, process.hProcess, job })
                if (handle != nullptr)
                    CloseHandle (handle);
        }

        bool hasStarted() const    { return process.hProcess != nullptr; }
        bool hasEnded() const      { return WaitForSingleObject (process.hProcess, 0) == WAIT_OBJECT_0; }

        /** Waits a moment when there is nothing to read. */
        bool read (juce::MemoryOutputStream& output)
        {
            char buffer[4096];
            DWORD numBytes = 0;

            if (PeekNamedPipe (readEnd, nullptr, 0, nullptr, &numBytes, nullptr) && numBytes > 0
                 && ReadFile (readEnd, buffer, juce::jmin (numBytes, (DWORD) sizeof (buffer)), &numBytes, nullptr))
                return output.write (buffer, numBytes);

            WaitForSingleObject (process.hProcess, pollMs);
            return false;
        }

        int end()
        {
            DWORD exitCode = 0;
            GetExitCodeProcess (process.hProcess, &exitCode);
            TerminateJobObject (job, 1);
            return (int) exitCode;
        }

    private:
        PROCESS_INFORMATION process {};
        HANDLE readEnd = nullptr, job = nullptr;
    };

#else

    /** A program with all its children, which a process group of their own holds together. */
    class ProcessGroup
    {
    public:
        explicit ProcessGroup (const juce::StringArray& arguments)
        {
            int ends[2];

            if (pipe (ends) != 0)
                return;

            readEnd = ends[0];
            fcntl (readEnd, F_SETFD, FD_CLOEXEC);
            fcntl (readEnd, F_SETFL, O_NONBLOCK);
            fcntl (ends[1], F_SETFD, FD_CLOEXEC);

            std::vector<char*> argv;

            for (const auto& argument : arguments)
                argv.push_back (const_cast<char*> (argument.toRawUTF8()));

            argv.push_back (nullptr);

            posix_spawn_file_actions_t actions;
            posix_spawn_file_actions_init (&actions);
            posix_spawn_file_actions_addopen (&actions, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
            posix_spawn_file_actions_adddup2 (&actions, ends[1], STDOUT_FILENO);
            posix_spawn_file_actions_adddup2 (&actions, ends[1], STDERR_FILENO);

            posix_spawnattr_t attributes;
            posix_spawnattr_init (&attributes);
            posix_spawnattr_setflags (&attributes, POSIX_SPAWN_SETPGROUP | POSIX_SPAWN_SETSIGDEF | POSIX_SPAWN_SETSIGMASK);
            posix_spawnattr_setpgroup (&attributes, 0);

            // As a shell starts them: this process may ignore or block signals that scripts rely on.
            sigset_t signals;
            sigemptyset (&signals);
            posix_spawnattr_setsigmask (&attributes, &signals);
            sigaddset (&signals, SIGPIPE);
            posix_spawnattr_setsigdefault (&attributes, &signals);

            if (posix_spawnp (&process, argv[0], &actions, &attributes, argv.data(), environ) != 0)
                process = 0;

            posix_spawnattr_destroy (&attributes);
            posix_spawn_file_actions_destroy (&actions);
            close (ends[1]);
        }

        ~ProcessGroup()
        {
            if (readEnd >= 0)
                close (readEnd);
        }

        bool hasStarted() const    { return process > 0; }

        /** Leaves the ended program to end(): until then no other process can get its number. */
        bool hasEnded() const
        {
            siginfo_t info {};
            return waitid (P_PID, (id_t) process, &info, WEXITED | WNOHANG | WNOWAIT) == 0 && info.si_pid == process;
        }

        /** Waits a moment when there is nothing to read. */
        bool read (juce::MemoryOutputStream& output)
        {
            char buffer[4096];

            if (const auto numBytes = ::read (readEnd, buffer, sizeof (buffer)); numBytes > 0)
                return output.write (buffer, (size_t) numBytes);
            else if (numBytes == 0)
                juce::Thread::sleep (pollMs); // the pipe is closed, though the program may go on

            pollfd descriptor { readEnd, POLLIN, 0 };
            poll (&descriptor, 1, pollMs);
            return false;
        }

        int end()
        {
            int status = 0;
            kill (-process, SIGKILL);
            waitpid (process, &status, 0);
            return WIFEXITED (status) ? WEXITSTATUS (status) : -1;
        }

    private:
        pid_t process = 0;
        int readEnd = -1;
    };

#endif

    /** Returns where the line begins that isn't complete yet. */
    size_t passOnLines (const juce::MemoryOutputStream& output, size_t start,
                        const std::function<void (const juce::String&)>& onLine)
    {
        const std::string_view text (static_cast<const char*> (output.getData()), output.getDataSize());

        for (size_t end; (end = text.find_first_of ("\r\n", start)) != text.npos; start = end + 1)
            if (const auto line = decodeText (text.data() + start, end - start).trim(); line.isNotEmpty())
                onLine (line);

        return start;
    }
}

ProcessResult runProcess (const juce::StringArray& arguments, int timeoutMs, const std::function<bool()>& shouldStop,
                          const std::function<void (const juce::String&)>& onLine, const std::function<bool()>& hasProgressed)
{
    ProcessResult result;
    ProcessGroup process (arguments);
    result.hasStarted = process.hasStarted();

    if (! result.hasStarted)
        return result;

    juce::MemoryOutputStream output;
    size_t lineStart = 0;
    auto start = juce::Time::getMillisecondCounterHiRes();

    while (! process.hasEnded() && ! result.wasStopped && ! result.hasTimedOut)
    {
        if (process.read (output) && onLine != nullptr)
            lineStart = passOnLines (output, lineStart, onLine);

        result.wasStopped = shouldStop != nullptr && shouldStop();

        if (const auto now = juce::Time::getMillisecondCounterHiRes(); now - start > timeoutMs)
        {
            result.hasTimedOut = hasProgressed == nullptr || ! hasProgressed();
            start = now;
        }
    }

    result.exitCode = process.end();

    while (process.read (output)) {} // nobody is left to write more

    result.output = decodeText (output.getData(), output.getDataSize());
    return result;
}
