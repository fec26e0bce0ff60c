#include "bench/Bench.h"
#include "designer/tools/assets/ImagesBrowserPage.h"
#include "tests/support/ComponentSearch.h"
#include "tests/support/Messages.h"

#include <ControlImagesData.h>

#include <filesystem>

namespace
{
    struct Cost { double longestHoldMs = 0.0, megabytes = 0.0; };

    /** Opens a folder of 2,000 copies of the default knob's film strip, and scrolls through it while it is drawn. */
    Cost browseStrips()
    {
        const auto folder = juce::File::createTempFile ("strips");
        const auto first = folder.getChildFile ("knob.png");
        int size = 0;
        const auto* strip = ControlImagesData::getNamedResource ("default_knob_png", size);

        folder.createDirectory();
        first.replaceWithData (strip, (size_t) size);

        for (int i = 1; i < 2000; ++i)
            std::filesystem::create_hard_link (first.getFullPathName().toStdString(),
                                               folder.getChildFile ("knob " + juce::String (i) + ".png").getFullPathName().toStdString());

        ImagesBrowserPage page (folder, {});
        page.setSize (300, 800);
        auto& list = *findComponent<juce::ListBox> (page);

        Cost cost;
        const auto bytesBefore = Benchmark::residentBytes();

        const auto hold = [&] (const std::function<void()>& action)
        {
            cost.longestHoldMs = juce::jmax (cost.longestHoldMs, Benchmark::milliseconds (1, [&]
            {
                action();
                page.createComponentSnapshot (page.getLocalBounds());
            }));

            cost.megabytes = juce::jmax (cost.megabytes, (Benchmark::residentBytes() - bytesBefore) / 1.0e6);
        };

        hold ([&] { page.setVisible (true); });

        for (int step = 1; step <= 100; ++step)
        {
            runMessages (30); // thumbnails arrive
            hold ([&] { list.setVerticalPosition (step / 100.0); });
        }

        folder.deleteRecursively();
        return cost;
    }

    Benchmark holding { "designer/assets-2000", "ms", [] { return browseStrips().longestHoldMs; }, 3 };
    Benchmark memory { "designer/assets-2000-memory", "MB", [] { return browseStrips().megabytes; }, 1 };
}
