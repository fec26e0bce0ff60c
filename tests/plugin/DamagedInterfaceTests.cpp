#include "tests/plugin/PluginWindow.h"
#include "tests/support/MixedInterface.h"
#include "tests/support/TestOptions.h"
#include "tests/support/TestPictures.h"

/** Interfaces that were damaged on disk, or that someone wrote to do harm: the window opens, paints and closes. */
class DamagedInterfaceTests final : public juce::UnitTest
{
public:
    DamagedInterfaceTests (const juce::String& testCategory, bool runForLong)
        : UnitTest ("Damaged interfaces", testCategory), isSoak (runForLong)
    {
    }

    void runTest() override
    {
        beginTest ("any damage");

        auto random = getRandom();
        const auto sound = createMixedInterface().toXmlString();
        const auto end = juce::Time::getMillisecondCounterHiRes() + 1000.0 * TestOptions::get().seconds;

        for (int i = 0; isSoak ? juce::Time::getMillisecondCounterHiRes() < end : i < 150; ++i)
        {
            PluginWindow window (juce::ValueTree::fromXml (damage (sound, random)));
            window.editor->setSize (juce::jmin (1200, window.editor->getWidth()), juce::jmin (900, window.editor->getHeight()));
            TestPictures::takeSnapshot (*window.editor);
            window.getRenderer().rebuildPluginGuiFromProcessorState (random.nextBool());
        }

        expect (true, "still there");
    }

private:
    /** Gives some attributes other values. */
    static juce::String damage (const juce::String& sound, juce::Random& random)
    {
        static const juce::StringArray values { "", "-1", "0", "nan", "inf", "-1e30", "2147483647", "-2147483648",
                                                "99999999999999999999", "1e-40", "P", "L", "x", "ffffffffffffffff", "/", "../..",
                                                "veq:band:999999:gain", "PRESET_BROWSER", "Preset Select", "expansionSelect",
                                                "Filter Type" };
        auto text = sound;

        for (int i = 1 + random.nextInt (12); --i >= 0;)
        {
            const auto start = text.indexOf (random.nextInt (text.length()), "=\"") + 2;
            const auto end = text.indexOf (start, "\"");

            if (start >= 2 && end >= start)
                text = text.replaceSection (start, end - start, values[random.nextInt (values.size())]);
        }

        return text;
    }

    const bool isSoak;
};

static DamagedInterfaceTests damagedInterfaceTests { "plugin", false }, damagedInterfaceSoak { "Soak", true };
