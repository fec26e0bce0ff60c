#include "model/IDs.h"
#include "plugin/identity/PluginIdentity.h"
#include "services/TreeFiles.h"
#include "tests/support/TestBundle.h"
#include "tests/support/TestPictures.h"

#if JUCE_LINUX
 #include <juce_events/native/juce_EventLoopInternal_linux.h>

 #include <poll.h>
#endif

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

       #if JUCE_LINUX
        beginTest ("No message is on its way while nobody uses the plug-in: many hosts crash when it goes just then");

        for (const auto type : { PluginType::effect, PluginType::instrument })
        {
            auto context = createContext ("Quiet", "Nova");
            context.pluginType = type;
            const TestBundle bundle (home.folder, type == PluginType::effect ? "Quiet effect" : "Quiet instrument", context);
            const auto ofOthers = juce::LinuxEventLoopInternal::getRegisteredFds();
            const auto instance = bundle.load();
            juce::MemoryBlock session;
            instance->getStateInformation (session);
            instance->setStateInformation (session.getData(), (int) session.getSize());
            TestBundle::measureLevel (*instance);

            std::vector<pollfd> sockets;

            for (const auto socket : juce::LinuxEventLoopInternal::getRegisteredFds())
                if (std::find (ofOthers.begin(), ofOthers.end(), socket) == ofOthers.end())
                    sockets.push_back ({ socket, POLLIN, 0 });

            expect (! sockets.empty());
            expectEquals (poll (sockets.data(), sockets.size(), 300), 0);
        }
       #endif

        beginTest ("A bundle holds the project's files");
        {
            auto context = createContext ("A \"B\"", "Acme");
            const auto picture = TestPictures::writePicture (home.folder.getChildFile ("art/knob.png"), 4, 4);
            const juce::ValueTree knob { IDs::KNOB, { { IDs::stripImagePath, picture.getFullPathName() } } };
            context.projectState.getChildWithName (IDs::GUI).appendChild ({ IDs::PANELCONTAINER, {}, { knob } }, nullptr);

            for (const auto& sample : { home.createFile ("sounds/kick.wav"), home.folder.getChildFile ("gone.wav") })
                context.projectState.getChildWithName (IDs::INSTRUMENT)
                    .appendChild ({ IDs::SAMPLE, { { IDs::sampleFilePath, sample.getFullPathName() } } }, nullptr);

            const auto resources = home.folder.getChildFile ("Files.vst3/Contents/Resources");
            juce::String error;
            expect (preparePrebuiltPluginResources (context, home.folder.getChildFile ("Files.vst3"), error), error);

            juce::StringArray names;

            for (const auto& file : resources.findChildFiles (juce::File::findFiles, true))
                names.add (file.getRelativePathFrom (resources));

            names.sort (true);
            expectEquals (names.joinIntoString (" "),
                          juce::String ("Assets/knob.png ExportMetadata.json GUIState.xml InstrumentState.xml "
                                        "moduleinfo.json PluginState.xml"));
            expectEquals (resources.getChildFile ("ExportMetadata.json").loadFileAsString(),
                          juce::String ("{\r\n  \"pluginName\": \"A \\\"B\\\"\",\r\n  \"companyName\": \"Acme\",\r\n  "
                                        "\"pluginType\": \"fx\"\r\n}\r\n"));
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
