#include "bench/Bench.h"
#include "library/templates/NewProjects.h"
#include "tests/support/ExportRun.h"
#include "tests/support/ScopedHome.h"

namespace
{
    /** From the chosen folder until the window says that the plug-in is there. */
    double exportDefaultProject()
    {
        const ScopedHome home;
        const auto folder = home.folder.getChildFile ("Exports");
        folder.createDirectory();

        ExportManager manager ("OfflineUser");
        ExportRun run (manager);
        manager.beginExport (nullptr, createGreenDefaultAppState(), {});

        return Benchmark::milliseconds (1, [&]
        {
            if (! run.build ("FX Plugin", "Echo", "Acme", folder) || run.finish() != "Export finished successfully!")
                std::abort();
        });
    }

    Benchmark exportProject { "export/default-project", "ms", exportDefaultProject };
}
