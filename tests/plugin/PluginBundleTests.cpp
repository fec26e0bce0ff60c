#include "model/IDs.h"
#include "plugin/identity/PluginIdentity.h"
#include "services/TreeFiles.h"
#include "tests/TestOptions.h"
#include "tests/plugin/TestBundle.h"

class PluginBundleTests final : public juce::UnitTest
{
public:
    PluginBundleTests() : juce::UnitTest ("Exported bundles", "plugin") {}

    void runTest() override
    {
        const ScopedHome home;
        beginTest ("Hosts read the same identity from moduleinfo.json and from the plug-in");

        const juce::String longName (juce::String::repeatedString ("Warm Room ", 7));
        const auto cyrillic = juce::String::fromUTF8 ("\xd0\xa2\xd1\x91\xd0\xbf\xd0\xbb\xd1\x8b\xd0\xb9 \xd0\xb7\xd0\xb0\xd0\xbb");
        std::vector<std::unique_ptr<juce::AudioPluginInstance>> loaded;
        std::set<int> ids;
        int number = 0;

        for (const auto& [plugin, company, expected] : { std::tuple<juce::String, juce::String, juce::String> ("Warm Room", "Nova Sound, Ltd", "Warm Room"),
                                                       { "Warm Room", "Other", "Warm Room" },
                                                       { "The \"Big\" One", "Nova", "The \"Big\" One" },
                                                       { " Back\\slash\t", "Nova", "Back\\slash" },
                                                       { longName, "Nova", longName.substring (0, 63).trim() },
                                                       { cyrillic, cyrillic, cyrillic },
                                                       { "", "", "VantrelFX" } })
        {
            const TestBundle bundle (home.folder, "Plug-in " + juce::String (++number), createContext (plugin, company));
            expect (bundle.isWritten, plugin);

            const auto fromFile = bundle.describe();
            bundle.getResource ("moduleinfo.json").moveFileTo (bundle.folder.getChildFile ("moduleinfo"));
            const auto fromModule = bundle.describe();
            bundle.folder.getChildFile ("moduleinfo").moveFileTo (bundle.getResource ("moduleinfo.json"));

            expectEquals (fromFile.name, expected);
            expectEquals (fromModule.name, expected);
            expectEquals (fromModule.manufacturerName, fromFile.manufacturerName);
            expectEquals (fromModule.version, fromFile.version);
            expectEquals (fromModule.uniqueId, fromFile.uniqueId);
            expect (ids.insert (fromFile.uniqueId).second, "two plug-ins with one id: " + plugin);

            loaded.push_back (bundle.load()); // they all stay, side by side
            expect (loaded.back() != nullptr, "does not load: " + plugin);
        }

        for (auto& instance : loaded)
            if (instance != nullptr)
                expectWithinAbsoluteError (TestBundle::measureLevel (*instance), 0.25f, 0.0001f, instance->getName());

        loaded.clear();

        beginTest ("Two plug-ins side by side keep their presets and sessions apart");
        {
            const TestBundle soft (home.folder, "Soft", createContext ("Soft", "Nova", { { "gain", -6 } }));
            const TestBundle softer (home.folder, "Softer", createContext ("Softer", "Nova", { { "gain", -12 } }));
            auto first = soft.load(), second = softer.load();

            expectWithinAbsoluteError (TestBundle::measureLevel (*first), 0.1253f, 0.001f);
            expectWithinAbsoluteError (TestBundle::measureLevel (*second), 0.0628f, 0.001f);

            juce::MemoryBlock session;
            second->getStateInformation (session);
            second = nullptr;
            softer.getResource ("InstrumentState.xml").deleteFile(); // so the level can only come from the session
            second = softer.load();
            expectWithinAbsoluteError (TestBundle::measureLevel (*second), 0.25f, 0.001f);
            second->setStateInformation (session.getData(), (int) session.getSize());
            expectWithinAbsoluteError (TestBundle::measureLevel (*second), 0.0628f, 0.001f);
        }

        beginTest ("The ids that saved sessions know never change");
        {
            const auto named = readPluginIdentity (createExportMetadata (createContext ("Echo", "Acme")).toStdString());
            expectEquals (juce::String (named.getProcessorId()), juce::String ("ABCDEF019182FAEB3AD110D26303D9D4"));
            expectEquals (juce::String (named.getControllerId()), juce::String ("ABCDEF011234ABCD3AD110D26303D9D4"));
            expectEquals (juce::String (readPluginIdentity ({}).getProcessorId()), juce::String ("ABCDEF019182FAEB46656C64566E7466"));
        }

        beginTest ("Without metadata that can be read it is the prebuilt plug-in");

        for (const auto isFolder : { false, true })
        {
            const TestBundle bundle (home.folder, isFolder ? "Unreadable" : "Nameless", createContext ("Echo", "Acme"));
            bundle.getResource ("moduleinfo.json").deleteFile();
            bundle.getResource ("ExportMetadata.json").deleteFile();

            if (isFolder)
                bundle.getResource ("ExportMetadata.json").createDirectory(); // it opens, and then can't be read

            const auto found = bundle.describe();
            expectEquals (found.name + " by " + found.manufacturerName + " " + found.version, juce::String ("VantrelFX by Feldmark 2.5.0"));
            expect (bundle.load() != nullptr);
        }

        beginTest ("A bundle holds the project's files");
        {
            auto context = createContext ("A \"B\"", "Acme");
            context.projectState.getChildWithName (IDs::GUI).appendChild (
                { IDs::PANELCONTAINER, {}, { { IDs::KNOB, { { IDs::stripImagePath, home.createFile ("art/knob.png").getFullPathName() } } } } }, nullptr);

            for (const auto& sample : { home.createFile ("sounds/kick.wav"), home.folder.getChildFile ("gone.wav") })
                context.projectState.getChildWithName (IDs::INSTRUMENT).appendChild ({ IDs::SAMPLE, { { IDs::sampleFilePath, sample.getFullPathName() } } }, nullptr);

            const auto resources = home.folder.getChildFile ("Files.vst3/Contents/Resources");
            juce::String error;
            expect (preparePrebuiltPluginResources (context, home.folder.getChildFile ("Files.vst3"), error), error);

            juce::StringArray names;

            for (const auto& file : resources.findChildFiles (juce::File::findFiles, true))
                names.add (file.getRelativePathFrom (resources));

            names.sort (true);
            expectEquals (names.joinIntoString (" "), juce::String ("Assets/knob.png ExportMetadata.json GUIState.xml InstrumentState.xml moduleinfo.json PluginState.xml Samples/kick.wav"));
            expectEquals (resources.getChildFile ("ExportMetadata.json").loadFileAsString(),
                          juce::String ("{\r\n  \"pluginName\": \"A \\\"B\\\"\",\r\n  \"companyName\": \"Acme\",\r\n  \"pluginType\": \"fx\"\r\n}\r\n"));
            expect (loadValueTree (resources.getChildFile ("PluginState.xml")).hasType (IDs::VANTREL_STATE));
        }

        beginTest ("A failed write is an error");
        {
            const auto context = createContext ("Full", "Nova");
            const auto folder = home.folder.getChildFile ("Full.vst3");
            folder.getChildFile ("Contents/Resources/GUIState.xml").createDirectory(); // in the way
            juce::String error;
            expect (! preparePrebuiltPluginResources (context, folder, error));
            expectEquals (error, juce::String ("Failed to write GUI state"));
        }
    }
};

static PluginBundleTests pluginBundleTests;

/** Damages the files in a bundle at random, then lets a host use the plug-in. */
class DamagedBundleTests final : public juce::UnitTest
{
public:
    DamagedBundleTests (const juce::String& testCategory, int runs) : juce::UnitTest ("Damaged bundles", testCategory), numRuns (runs) {}

    void runTest() override
    {
        beginTest ("The host lives on");

        const ScopedHome home;
        auto random = getRandom();
        auto context = createContext ("Broken", "Nova", { { "delayMix", 50 }, { "reverbMix", 50 }, { IDs::visualEQEnabled, 1 } });
        addPictures (context.projectState.getChildWithName (IDs::GUI), home, random);

        const TestBundle bundle (home.folder, "Broken", context);
        const auto keepsModuleLoaded = bundle.load();
        const auto files = bundle.getResource ({}).findChildFiles (juce::File::findFiles, true);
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
            const auto isModuleInfo = files[index].getFileName() == "moduleinfo.json"; // the host's own reader is not ours to test

            if (! isModuleInfo)
                files[index].replaceWithData (contents[(size_t) index].getData(), 0);

            auto damaged = isModuleInfo ? contents[(size_t) index] : damage (contents[(size_t) index], random);
            files[index].replaceWithData (damaged.getData(), damaged.getSize());

            if (auto instance = bundle.load (48000.0, 64 << random.nextInt (5)))
            {
                const auto level = TestBundle::measureLevel (*instance);
                expect (level <= 1.0001f, "loud or no number");
                const std::unique_ptr<juce::AudioProcessorEditor> editor (random.nextInt (4) == 0 ? instance->createEditor() : nullptr);
            }
            else
            {
                expect (false, "does not load with a damaged " + files[index].getFileName());
            }

            files[index].replaceWithData (contents[(size_t) index].getData(), contents[(size_t) index].getSize());
        }

        logMessage (juce::String (run) + " damages");
    }

private:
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

        gui.appendChild ({ IDs::IMAGES, {}, { { "stored", { { IDs::imageData, getStringFromImage (picture, juce::File()) } } } } }, nullptr);
    }

    static juce::MemoryBlock damage (juce::MemoryBlock data, juce::Random& random)
    {
        const auto size = (int) data.getSize();

        if (size == 0)
            return data;

        for (int i = random.nextInt (6); --i >= 0;)
            data[random.nextInt (size)] = (char) random.nextInt (256);

        switch (random.nextInt (4))
        {
            case 0:    data.setSize ((size_t) random.nextInt (size)); break;
            case 1:    data.removeSection ((size_t) random.nextInt (size), (size_t) random.nextInt (40)); break;

            case 2: // a piece of it again
            {
                const auto start = random.nextInt (size);
                const juce::MemoryBlock piece (static_cast<const char*> (data.getData()) + start, (size_t) random.nextInt (size - start));
                data.insert (piece.getData(), piece.getSize(), (size_t) random.nextInt (size));
                break;
            }

            default:   break;
        }

        return data;
    }

    const int numRuns;
};

static DamagedBundleTests damagedBundleTests ("plugin", 100), damagedBundleSoak ("Soak", 0);

/** A long day in a host. */
class PluginInstancesSoak final : public juce::UnitTest
{
public:
    PluginInstancesSoak() : juce::UnitTest ("Plug-in instances come and go", "Soak") {}

    void runTest() override
    {
        beginTest ("on changing rates and block sizes, without growing memory");

        const ScopedHome home;
        auto random = getRandom();
        const TestBundle bundle (home.folder, "Many", createContext ("Many", "Nova", { { "delayMix", 50 }, { "reverbMix", 50 } }));
        const auto keepsModuleLoaded = bundle.load();

        const auto useInstances = [&] (int number)
        {
            while (--number >= 0)
            {
                const auto instance = bundle.load (std::array { 32000.0, 44100.0, 48000.0, 96000.0, 192000.0 }[(size_t) random.nextInt (5)], 1 << random.nextInt ({ 4, 12 }));
                expect (instance != nullptr && TestBundle::measureLevel (*instance) <= 1.0001f);
                const std::unique_ptr<juce::AudioProcessorEditor> editor (instance->createEditor());
            }
        };

        useInstances (100);
        const auto before = getResidentMegabytes();
        useInstances (1000);
        const auto after = getResidentMegabytes();
        logMessage (juce::String (before) + " MB, then " + juce::String (after) + " MB");
        expectLessThan (after - before, 5.0);
    }

private:
    static double getResidentMegabytes()
    {
        const auto pages = juce::File ("/proc/self/statm").loadFileAsString().fromFirstOccurrenceOf (" ", false, false).getDoubleValue();
        return pages * (double) sysconf (_SC_PAGESIZE) / 1.0e6;
    }
};

static PluginInstancesSoak pluginInstancesSoak;
