#include "services/TraceFiles.h"
#include "tests/support/ScopedHome.h"

struct TraceFilesTests final : public juce::UnitTest
{
    TraceFilesTests() : juce::UnitTest ("Log files", "services") {}

    void runTest() override
    {
        beginTest ("a log begins anew when it has grown large");

        const ScopedHome home;
        appendProcessorLog ("first");
        const auto log = home.folder.findChildFiles (juce::File::findFiles, true, "Vantrel_Processor_Log.txt")[0];

        for (const auto& [size, expected] : { std::pair (900000, "old"), { 1100000, "new" } })
        {
            log.replaceWithText (juce::String::repeatedString ("x", size));
            appendProcessorLog ("last");
            expect ((log.getSize() > size) == (juce::String (expected) == "old") && log.loadFileAsString().endsWith ("last\r\n"), expected);
        }
    }
};

static TraceFilesTests traceFilesTests;
