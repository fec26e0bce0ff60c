#include "bench/Bench.h"
#include "library/templates/ProfessionalTemplates.h"
#include "marketplace/home/HomePage.h"
#include "services/FileUtil.h"
#include "tests/support/Messages.h"
#include "tests/support/ScopedHome.h"

/** From a new page until its rows stand, with 500 copies of the default template on disk. */
static double showHome()
{
    const ScopedHome home;
    ensureProfessionalTemplates();

    for (int i = 0; i < 500; ++i)
        FileUtil::getProjectTemplatesDirectory().getChildFile ("Default.vntrl")
            .copyFileTo (FileUtil::getVantrelInstrumentsmacOS().getChildFile (juce::String (i) + ".vntrl"));

    return Benchmark::milliseconds (1, []
    {
        HomePage page;
        page.setSize (1500, 780);
        page.createComponentSnapshot (page.getLocalBounds());
        runMessagesUntil ([&page] { return ! page.landingContent.getRecentProjects().empty(); });
    });
}

static Benchmark home500 { "marketplace/home-500", "ms", showHome };
