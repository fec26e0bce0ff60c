#include "services/TreeFiles.h"
#include "tests/support/AssertionWatch.h"
#include "tests/support/Damage.h"
#include "tests/support/HostWindow.h"
#include "tests/support/Messages.h"
#include "tests/support/MixedInterface.h"
#include "tests/support/TestBundle.h"
#include "tests/support/TestOptions.h"
#include "tests/support/TestPictures.h"

/** Damages the files in a bundle at random, then lets a host use the plug-in. */
class DamagedBundleTests final : public juce::UnitTest
{
public:
    DamagedBundleTests (const juce::String& testCategory, int runs) : juce::UnitTest ("Damaged bundles", testCategory), numRuns (runs) {}

    void runTest() override
    {
        beginTest ("The host lives on");

        // objects to a name that begins with a digit, and reads on
        const AssertionWatch::ScopedTolerance tolerance { "juce_XmlElement.cpp" };
        const ScopedHome home;
        auto random = getRandom();
        auto context = createContext ("Broken", "Nova", { { "delayMix", 50 }, { "reverbMix", 50 }, { IDs::visualEQEnabled, 1 } });
        auto gui = context.projectState.getChildWithName (IDs::GUI);
        gui.copyPropertiesAndChildrenFrom (createMixedInterface(), nullptr);
        addPictures (gui, home, random);

        const TestBundle bundle (home.folder, "Broken", context);
        const auto keepsModuleLoaded = bundle.load();
        auto files = bundle.getResource ({}).findChildFiles (juce::File::findFiles, true);
        files.removeFirstMatchingValue (bundle.getResource ("moduleinfo.json")); // the host's own reader is not ours to test
        std::vector<juce::MemoryBlock> contents;

        for (const auto& file : files)
        {
            contents.emplace_back();
            file.loadFileAsData (contents.back());
        }

        const auto end = juce::Time::getMillisecondCounterHiRes() + 1000.0 * TestOptions::get().seconds;
        int run = 0;

        for (; numRuns > 0 ? run < numRuns : juce::Time::getMillisecondCounterHiRes() < end; ++run)
        {
            const auto index = random.nextInt (files.size());
            const auto damaged = damage (contents[(size_t) index], random);
            files[index].replaceWithData (damaged.getData(), damaged.getSize());
            use (bundle, 64 << random.nextInt (5), "damaged " + files[index].getFileName());
            files[index].replaceWithData (contents[(size_t) index].getData(), contents[(size_t) index].getSize());
        }

        logMessage (juce::String (run) + " damages");
    }

private:
    void use (const TestBundle& bundle, int blockSize, const juce::String& what)
    {
        const auto instance = bundle.load (48000.0, blockSize);

        if (instance == nullptr)
            return expect (false, what + ": does not load");

        const HostWindow window (*instance, { 50, 50 });
        expect (TestBundle::measureLevel (*instance) <= 1.0001f, what + ": loud or no number");
        runMessages (30);
    }

    static void addPictures (juce::ValueTree gui, const ScopedHome& home, juce::Random& random)
    {
        juce::Image picture { juce::Image::RGB, 20, 20, true, juce::SoftwareImageType() };

        for (int i = 0; i < 400; ++i)
            picture.setPixelAt (i % 20, i / 20, juce::Colour ((juce::uint32) random.nextInt()));

        juce::PNGImageFormat png;
        juce::JPEGImageFormat jpeg;

        for (const auto& [name, format] : { std::pair<const char*, juce::ImageFileFormat*> ("knob.png", &png), { "back.jpg", &jpeg } })
        {
            const auto file = home.folder.getChildFile (name);
            juce::FileOutputStream stream (file);
            format->writeImageToStream (picture, stream);
            stream.flush();
            gui.appendChild ({ IDs::KNOB, { { IDs::stripImageName, name }, { IDs::stripImagePath, file.getFullPathName() } } }, nullptr);
        }

        gui.appendChild (
            { IDs::IMAGES, {}, { { "stored", { { IDs::imageData, getStringFromImage (picture, juce::File()) } } } } },
            nullptr);
    }

    const int numRuns;
};

static DamagedBundleTests damagedBundleTests ("plugin", 100), damagedBundleSoak ("Soak", 0);
