#include "services/EditedFiles.h"

static void wait (int ms, const std::function<bool()>& shouldStop)
{
    for (; ms > 0 && ! shouldStop(); ms -= 50)
        juce::Thread::sleep (50);
}

FileVersions findEditedFiles (const FileVersions& known, const std::function<bool()>& shouldStop)
{
    constexpr int msBetweenLooks = 1000, mostLooks = 120; // a file that grows for longer is being recorded

    FileVersions edited, growing;

    for (const auto& [file, version] : known)
    {
        if (shouldStop())
            return {};

        if (const FileVersion now (file); now != version && now.getSize() > 0) // what is gone stays in memory
            (now.isSettled() ? edited : growing)[file] = now;
    }

    for (int look = 0; look < mostLooks && ! growing.empty() && ! shouldStop(); ++look)
    {
        wait (msBetweenLooks, shouldStop);

        FileVersions stillGrowing;

        for (const auto& [file, version] : growing)
        {
            const FileVersion now (file);
            (now == version && now.getSize() > 0 ? edited : stillGrowing)[file] = now;
        }

        growing = std::move (stillGrowing);
    }

    return edited;
}
