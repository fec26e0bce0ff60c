#include "plugin/interface/PluginEditor.h"
#include "projects/ExpansionRuntime.h"
#include "tests/support/AssertionWatch.h"
#include "tests/support/Children.h"
#include "tests/support/Damage.h"
#include "tests/support/MixedInterface.h"
#include "tests/support/ScopedHome.h"
#include "tests/support/TestInstrument.h"
#include "tests/support/TestPacks.h"
#include "tests/support/TestPictures.h"

/** Packages that were damaged on their way, or made to do harm, are installed in a plug-in and applied to a project. */
class DamagedPackageTests final : public juce::UnitTest
{
public:
    DamagedPackageTests (const juce::String& testCategory, int runs) : juce::UnitTest ("Damaged packages", testCategory), numRuns (runs) {}

    void runTest() override
    {
        beginTest ("a clear error or a whole pack, nothing outside, nothing left behind, and the host lives on");

        // they object to a name that begins with a digit and to a character that no font has, and go on
        const AssertionWatch::ScopedTolerance tolerance { "juce_XmlElement.cpp", "juce_SimpleShapedText.cpp" };
        auto random = getRandom();
        const auto files = createPack();
        const auto intact = createTestZip (files);
        int numInstalled = 0;

        for (int run = 0; run < numRuns; ++run)
        {
            auto entries = files;
            auto& victim = entries[(size_t) random.nextInt ((int) entries.size())];

            switch (run % 4)
            {
                case 0:    numInstalled += install (damage (intact, random), files, run); break;
                case 1:    numInstalled += install (damageDirectory (intact, random), files, run); break;
                case 2:    victim.data = damage (victim.data, random); break;
                default:   makeHostile (entries, random); break;
            }

            if (run % 4 >= 2)
                numInstalled += install (createTestZip (entries, 1), entries, run);
        }

        logMessage (juce::String (numInstalled) + " of " + juce::String (numRuns) + " installed");
        expect (numInstalled > numRuns / 5 && numInstalled < numRuns * 4 / 5);
    }

private:
    using Entries = std::vector<TestZipEntry>;

    static Entries createPack()
    {
        TestInstrument studio;
        juce::MemoryBlock sound;
        const auto sample = studio.writeFile ("C3.wav", TestInstrument::makeSine (440.0, 48000.0, 2000), 48000.0);
        sample.loadFileAsData (sound);
        studio.addSample (sample);

        juce::MemoryOutputStream picture;
        juce::PNGImageFormat().writeImageToStream (TestPictures::createBox (20, 20, { 5, 5, 9, 9 }, juce::Colours::red), picture);

        auto skin = createMixedInterface();
        skin.appendChild ({ IDs::KNOB, { { IDs::stripImageName, "knob" }, { IDs::stripImagePath, "C:\\knob.png" } } }, nullptr);

        return { { "P/expansion.xml", "<EXPANSION expansionName='Pads' expansionUuid='1234' expansionDescription='Soft and wide'/>" },
                 { "P/banner.png", picture.getMemoryBlock() },
                 { "P/GUI/skin.xml", skin.toXmlString().toRawUTF8() },
                 { "P/GUI/Images/knob.png", picture.getMemoryBlock() },
                 { "P/Presets/Air.xml", studio.getPreset().toXmlString().toRawUTF8() },
                 { "P/Samples/C3.wav", sound } };
    }

    /** Sizes, places and counts stand at the end. */
    static juce::MemoryBlock damageDirectory (juce::MemoryBlock zip, juce::Random& random)
    {
        zip[(int) zip.getSize() - 1 - random.nextInt (400)] = (char) (random.nextBool() ? 0xff : random.nextInt (256));
        return zip;
    }

    static void makeHostile (Entries& entries, juce::Random& random)
    {
        const auto pick = [&] (const juce::StringArray& texts) { return texts[random.nextInt (texts.size())]; };
        const juce::StringArray parts { "..", ".", "", "~", "~root", "P", "Samples", "expansion.xml", "C:", "...", "$(x)", "a\nb" };
        const auto path = pick (parts) + pick ({ "/", "\\" }) + pick (parts) + pick ({ "/", "\\" }) + pick (parts);
        const auto manifest = [&] (const juce::String& text) { entries[0] = { entries[0].path, text.toRawUTF8() }; };

        switch (random.nextInt (6))
        {
            case 0:    entries.emplace_back (path, "x"); break;
            case 1:    entries.emplace_back ("P/" + path, "x"); break;
            case 2:    entries.insert (entries.begin(), { "P/Samples", "../..", 0120777 }); break;
            case 3:    manifest ("<E expansionName='" + (random.nextBool() ? path : pick (parts)) + "'/>"); break;
            case 4:    manifest ("<E expansionName='" + juce::String::repeatedString ("w ", 40) + "' expansionDescription='"
                                   + juce::String::repeatedString ("word ", 100000) + "'/>"); break;

            default:
            {
                auto& victim = entries[(size_t) (2 * random.nextInt (3))];
                const auto entity = pick ({ "\"x&a;\"", "SYSTEM \"/dev/zero\"" });
                victim = { victim.path, ("<!DOCTYPE E [<!ENTITY a " + entity + ">]><E expansionName='&a;'>&a;</E>").toRawUTF8() };
            }
        }
    }

    bool install (const juce::MemoryBlock& data, const Entries& entries, int run)
    {
        const auto what = "run " + juce::String (run);
        const ScopedHome home;
        const auto package = home.folder.getChildFile ("package.vnexp"), temporary = home.folder.getChildFile ("a/b/c/tmp");
        package.replaceWithData (data.getData(), data.getSize());
        temporary.createDirectory();

        ExportedPluginProcessor plugin (run % 8 < 4 ? createInstrumentSound() : createEffectSound());
        auto& manager = plugin.expansionManager;
        const auto before = listEverything (home.folder);
        juce::String error;
        const auto* pack = importWithTemporaryFolder (manager, package, temporary, error);

        expect ((pack != nullptr) == error.isEmpty(), what + ": neither a pack nor an error");

        if (pack != nullptr)
        {
            expect (pack->folder.getParentDirectory() == manager.expansionsFolder, what);

            for (size_t i = 1; i < 6; ++i)
                if (juce::MemoryBlock installed;
                    ! pack->folder.getChildFile (entries[i].path.substring (2)).loadFileAsData (installed)
                    || installed != entries[i].data)
                    expect (false, what + ": not whole, " + entries[i].path);
        }

        expectEquals (listEverything (home.folder, pack != nullptr ? pack->folder : juce::File()), before, what);

        if (pack != nullptr)
            use (plugin);

        return pack != nullptr;
    }

    static Expansion* importWithTemporaryFolder (ExpansionManager& manager, const juce::File& package,
                                                 const juce::File& folder, juce::String& error)
    {
        const auto old = juce::File::getSpecialLocation (juce::File::tempDirectory);
        setenv ("TMPDIR", folder.getFullPathName().toRawUTF8(), 1);
        const juce::ScopeGuard restore { [&] { setenv ("TMPDIR", old.getFullPathName().toRawUTF8(), 1); } };
        return manager.importExpansionPackage (package, &error);
    }

    void use (ExportedPluginProcessor& plugin)
    {
        plugin.prepareToPlay (48000.0, 256);
        ExportedPluginEditor editor (plugin);
        findChild<PluginExpansionBrowser> (editor).selectCard (0);
        runPendingMessages();
        TestPictures::takeSnapshot (editor);

        juce::AudioBuffer<float> block (2, 256);
        juce::MidiBuffer midi (TestInstrument::on (60));
        block.clear();
        plugin.processBlock (block, midi);
        expect (std::isfinite (block.getMagnitude (0, 256)));

        const juce::ValueTree project { IDs::VANTREL_STATE, {}, { createInstrumentState(), juce::ValueTree (IDs::GUI) } };
        ExpansionRuntime (project, plugin.expansionManager).applyExpansionRuntime (plugin.expansionManager.getExpansion (0));
    }

    const int numRuns;
};

static DamagedPackageTests damagedPackageTests ("expansions", 80), damagedPackageSoak ("Soak", 2000);
