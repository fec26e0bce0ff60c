/*
 * Estimates how much memory the process can still take, and hands freed memory back. On Linux the
 * estimate is the smallest of three figures: what the system reports as available, the room in the
 * control groups, and the room in the address space. A figure that can't be read counts as
 * unlimited, so it never lowers the result. Other systems report their physical memory instead.
 */
#include "services/SystemMemory.h"

#if JUCE_LINUX

#include <fstream>
#include <malloc.h>
#include <sys/resource.h>

namespace
{
    constexpr auto unlimited = std::numeric_limits<juce::int64>::max();

    /** The number behind a word in one of the system's text files, or that at its start. None when there is no limit ("max"). */
    std::optional<juce::int64> readNumber (const juce::String& path, std::string_view wanted = {})
    {
        std::ifstream file (path.toStdString());
        std::string word;

        // If the word never comes, the stream has failed by the end of this loop, so the number
        // below can't be read and the result is none.
        while (! wanted.empty() && file >> word && word != wanted) {}

        juce::int64 number = 0;
        return file >> number ? std::optional (number) : std::nullopt;
    }

    /** How the two generations of control groups name the same things. */
    struct GroupFiles
    {
        const char* folder;
        const char* limit;
        const char* use;
        std::array<const char*, 2> cached; // files that were read, which the system forgets when it needs the room
    };

    const GroupFiles oldGroups { "/sys/fs/cgroup/memory", "memory.limit_in_bytes", "memory.usage_in_bytes",
                                 { "total_inactive_file", "total_active_file" } },
                     newGroups { "/sys/fs/cgroup", "memory.max", "memory.current", { "inactive_file", "active_file" } };

    juce::int64 getRoomInGroup (const juce::String& folder, const GroupFiles& files)
    {
        const auto limit = readNumber (folder + "/" + files.limit), use = readNumber (folder + "/" + files.use);

        if (! limit.has_value() || ! use.has_value())
            return unlimited;

        // May go below zero when the use exceeds the limit; getAvailableMemory raises the final
        // result to 0.
        auto room = *limit - *use;

        for (const auto* name : files.cached)
            room += readNumber (folder + "/memory.stat", name).value_or (0);

        return room;
    }

    /** Each group above the process's own can have a limit too. */
    juce::int64 getRoomInGroups (const juce::String& systemRoot)
    {
        auto room = unlimited;
        std::ifstream groups ((systemRoot + "/proc/self/cgroup").toStdString());

        for (std::string line; std::getline (groups, line);)
        {
            const auto parts = juce::StringArray::fromTokens (juce::String (line), ":", {}); // number, controllers, path
            const auto isNew = parts[1].isEmpty();

            if (! isNew && ! juce::StringArray::fromTokens (parts[1], ",", {}).contains ("memory"))
                continue;

            const auto& files = isNew ? newGroups : oldGroups;

            // Walks up to the root: "/a/b" is followed by "/a" and then by the empty path, which
            // is the folder of the groups itself.
            for (auto path = parts[2].trimCharactersAtEnd ("/");; path = path.upToLastOccurrenceOf ("/", false, false))
            {
                room = juce::jmin (room, getRoomInGroup (systemRoot + files.folder + path, files));

                if (path.isEmpty())
                    break;
            }
        }

        return room;
    }

    juce::int64 getRoomInAddressSpace()
    {
        rlimit limit {};

        if (getrlimit (RLIMIT_AS, &limit) != 0 || limit.rlim_cur == RLIM_INFINITY)
            return unlimited;

        // The first number in statm is the size in pages: 262144 pages of 4096 bytes take 1 GiB,
        // which leaves 3 GiB of a limit of 4 GiB.
        return (juce::int64) limit.rlim_cur - readNumber ("/proc/self/statm").value_or (0) * juce::SystemStats::getPageSize();
    }
}

juce::int64 getAvailableMemory (const juce::String& systemRoot)
{
    // Given in units of 1024 bytes, hence the factor below.
    const auto free = readNumber (systemRoot + "/proc/meminfo", "MemAvailable:");

    return juce::jmax ((juce::int64) 0, juce::jmin (free.has_value() ? *free * 1024 : unlimited,
                                                    getRoomInGroups (systemRoot), getRoomInAddressSpace()));
}

#else

juce::int64 getAvailableMemory (const juce::String&)
{
    // The cast comes before the multiplication, as 2048 megabytes would already overflow an int.
    return (juce::int64) juce::SystemStats::getMemorySizeInMegabytes() * 1024 * 1024;
}

#endif

void returnFreedMemory()
{
   #ifdef __GLIBC__
    malloc_trim (0);
   #endif
}
