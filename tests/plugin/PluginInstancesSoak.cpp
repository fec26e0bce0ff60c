#include "tests/support/HostWindow.h"
#include "tests/support/Messages.h"
#include "tests/support/MixedInterface.h"
#include "tests/support/RealScreen.h"
#include "tests/support/TestBundle.h"
#include "tests/support/TestOptions.h"
#include "tests/support/TestPictures.h"

#if JUCE_LINUX

#include <thread>

/** A long day in a host. */
class PluginInstancesSoak final : public juce::UnitTest
{
public:
    PluginInstancesSoak() : juce::UnitTest ("Plug-in instances come and go", "Soak") {}

    void runTest() override
    {
        beginTest ("playing with their windows open, on changing rates and block sizes, without growing memory");

        const ScopedHome home;
        auto random = getRandom();
        const auto context = createContext ("Many", "Nova", { { "delayMix", 50 }, { "reverbMix", 50 }, { IDs::visualEQEnabled, 1 } });
        auto gui = context.projectState.getChildWithName (IDs::GUI);
        gui.copyPropertiesAndChildrenFrom (createMixedInterface(), nullptr);
        gui.setProperty (IDs::bgColor, background.toString(), nullptr);

        const TestBundle bundle (home.folder, "Many", context);
        const auto keepsModuleLoaded = bundle.load();

        const auto seconds = TestOptions::get().seconds;
        const auto numFirst = useInstances (bundle, 0.2 * seconds, random);
        const auto before = getResidentMegabytes();
        const auto numFurther = useInstances (bundle, 0.8 * seconds, random);
        const auto after = getResidentMegabytes();
        logMessage (juce::String (before) + " MB after " + juce::String (numFirst) + " instances, then "
                    + juce::String (after) + " MB after " + juce::String (numFurther) + " more");

       #if ! VANTREL_SANITIZED // they keep what is freed
        if (numFirst >= 50) // caches have filled by then
            expectLessThan (after - before, 5.0);
       #endif
    }

private:
    /** Returns how many there were. */
    int useInstances (const TestBundle& bundle, double seconds, juce::Random& random)
    {
        const auto pickRate = [&] { return std::array { 32000.0, 44100.0, 48000.0, 96000.0, 192000.0 }[(size_t) random.nextInt (5)]; };
        const auto pickBlockSize = [&] { return 1 + random.nextInt (1 << random.nextInt ({ 4, 12 })); };

        const auto end = juce::Time::getMillisecondCounterHiRes() + 1000.0 * seconds;
        int number = 0;

        for (; juce::Time::getMillisecondCounterHiRes() < end; ++number)
        {
            const auto instance = bundle.load (pickRate(), pickBlockSize());
            expect (instance != nullptr, "does not load");

            if (instance == nullptr)
                break;

            auto level = 0.0f;

            {
                const std::jthread audio ([&] { level = TestBundle::measureLevel (*instance); });
                const HostWindow window (*instance, { 50, 50 });
                expect (runMessagesUntil ([&] { return isPainted (window); }), "the window stays empty");
            }

            instance->releaseResources();
            instance->prepareToPlay (pickRate(), pickBlockSize());

            for (const auto heard : { level, TestBundle::measureLevel (*instance) })
                expect (heard > 0.01f && heard <= 1.0001f, "level " + juce::String (heard));
        }

        return number;
    }

    bool isPainted (const HostWindow& window) const
    {
        const auto shown = RealScreen::capture (window);
        return shown.getPixelAt (shown.getWidth() - 5, shown.getHeight() - 5) == background;
    }

    static double getResidentMegabytes()
    {
        const auto pages = juce::File ("/proc/self/statm").loadFileAsString().fromFirstOccurrenceOf (" ", false, false).getDoubleValue();
        return pages * (double) sysconf (_SC_PAGESIZE) / 1.0e6;
    }

    const juce::Colour background { 0xff804020 };
};

static PluginInstancesSoak pluginInstancesSoak;

#endif
