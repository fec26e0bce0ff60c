#include "services/SystemMemory.h"
#include "tests/support/ScopedHome.h"

#if JUCE_LINUX

struct SystemMemoryTests final : public juce::UnitTest
{
    SystemMemoryTests() : juce::UnitTest ("System memory", "services") {}

    void runTest() override
    {
        beginTest ("what is left is the least that the system and each limit above the process leave");

        constexpr auto meminfo = "MemTotal: 8000 kB\nMemFree: 100 kB\nMemAvailable: 6000 kB\n";
        using Files = std::vector<std::pair<const char*, const char*>>;
        struct Case { const char* what; Files files; juce::int64 kilobytes; };

        for (const auto& c : { Case { "no limit", { { "proc/self/cgroup", "0::/user/app\n" }, { "sys/fs/cgroup/user/app/memory.max", "max\n" },
                                                    { "sys/fs/cgroup/user/app/memory.current", "1024\n" } }, 6000 },
                               Case { "a limit on a group above; files in the cache don't count",
                                      { { "proc/self/cgroup", "0::/user/app\n" }, { "sys/fs/cgroup/user/memory.max", "4096000\n" },
                                        { "sys/fs/cgroup/user/memory.current", "3072000\n" },
                                        { "sys/fs/cgroup/user/memory.stat", "anon 5\ninactive_file 1024000\nactive_file 512000\n" } }, 2500 },
                               Case { "a container of the older kind, which doesn't see its own group",
                                      { { "proc/self/cgroup", "5:cpu:/docker/1\n4:memory:/docker/1\n0::/\n" },
                                        { "sys/fs/cgroup/memory/memory.limit_in_bytes", "3072000\n" },
                                        { "sys/fs/cgroup/memory/memory.usage_in_bytes", "1024000\n" },
                                        { "sys/fs/cgroup/memory/memory.stat", "inactive_file 1\ntotal_inactive_file 102400\n" } }, 2100 },
                               Case { "more in use than allowed", { { "proc/self/cgroup", "0::/\n" }, { "sys/fs/cgroup/memory.max", "1024\n" },
                                                                    { "sys/fs/cgroup/memory.current", "4096\n" } }, 0 } })
        {
            const ScopedHome root;
            root.createFile ("proc/meminfo", meminfo);

            for (const auto& [path, content] : c.files)
                root.createFile (path, content);

            expectEquals (getAvailableMemory (root.folder.getFullPathName()), c.kilobytes * 1024, c.what);
        }

        expectGreaterThan (getAvailableMemory(), (juce::int64) 0);
    }
};

static SystemMemoryTests systemMemoryTests;

#endif
