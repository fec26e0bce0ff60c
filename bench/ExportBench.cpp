#include "bench/Bench.h"
#include "services/projects/NewProjects.h"
#include "tests/export/ExportRun.h"
#include "tests/services/ScopedHome.h"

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
