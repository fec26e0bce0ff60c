#include "tests/support/HostWindow.h"
#include "tests/support/MixedInterface.h"
#include "tests/support/TestBundle.h"

#include <clocale>
#include <locale>

/** Hosts may write numbers as their users do, and want to keep it so. */
struct HostLocaleTests final : public juce::UnitTest
{
    HostLocaleTests() : UnitTest ("Exported plug-in and the host's locale", "plugin") {}

    /** As in German. The locales of a machine are few, so this one is made here. */
    struct DecimalCommas final : std::numpunct<char>
    {
        char do_decimal_point() const override      { return ','; }
        char do_thousands_sep() const override      { return '.'; }
        std::string do_grouping() const override    { return "\3"; }
    };

    struct ScopedLocale
    {
        explicit ScopedLocale (const std::locale& locale) : before (std::locale::global (locale)) {}
        ~ScopedLocale()    { std::locale::global (before); }

        const std::locale before;
    };

    struct Result
    {
        juce::String session;
        float level = 0.0f;
    };

    static Result play (const TestBundle& bundle)
    {
        const auto plugin = bundle.load();

        if (plugin == nullptr)
            return {};

        juce::MemoryBlock session;
        plugin->getStateInformation (session);
        plugin->setStateInformation (session.getData(), (int) session.getSize());
        return { session.toBase64Encoding(), TestBundle::measureLevel (*plugin) };
    }

    void runTest() override
    {
        const ScopedHome home;
        auto context = createContext ("Locale", "Maker", { { "gain", -6.5 }, { "eqLowGain", 2.25 }, { "delayMix", 0.125 } });

        context.projectState.getChildWithName (IDs::GUI).copyPropertiesAndChildrenFrom (createMixedInterface(), nullptr);

        for (const auto type : { PluginType::effect, PluginType::instrument })
        {
            const juce::String kind (type == PluginType::effect ? "effect" : "instrument");
            context.pluginType = type;
            const TestBundle bundle (home.folder, kind, context);

            beginTest ("Sound and sessions don't depend on the host's decimal commas: " + kind);
            {
                const auto expected = play (bundle);
                const ScopedLocale locale (std::locale (std::locale::classic(), new DecimalCommas));
                const auto result = play (bundle);
                expect (expected.session.isNotEmpty());
                expectEquals (result.session, expected.session);
                expectEquals (result.level, expected.level);
            }

            beginTest ("The plug-in's window leaves the host's locale alone: " + kind);
            {
                setenv ("LC_ALL", "C.UTF-8", 1); // what the user has chosen
                const juce::ScopeGuard restore { [] { unsetenv ("LC_ALL"); } };
                const juce::String before (std::setlocale (LC_ALL, "C"));

                if (const auto plugin = bundle.load())
                {
                    HostWindow window (*plugin, { 100, 100 });
                    runMessages (200);
                    window.createComponentSnapshot (window.getLocalBounds());
                }

                expectEquals (juce::String (std::setlocale (LC_ALL, nullptr)), before);
            }
        }
    }
};

static HostLocaleTests hostLocaleTests;
