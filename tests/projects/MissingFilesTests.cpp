#include "library/templates/NewProjects.h"
#include "model/IDs.h"
#include "projects/MissingFiles.h"
#include "services/RUndoManager.h"
#include "tests/support/ScopedHome.h"

struct MissingFilesTests final : public juce::UnitTest
{
    MissingFilesTests() : juce::UnitTest ("Missing files", "projects") {}

    void runTest() override
    {
        testMatching();
        testRelinking();
        testImages();
    }

    static void createSound (const juce::File& file, int numSamples)
    {
        file.create();
        const std::unique_ptr<juce::AudioFormatWriter> writer { juce::WavAudioFormat().createWriterFor (
            new juce::FileOutputStream (file), 44100.0, 1, 16, {}, 0) };
        writer->writeFromAudioSampleBuffer (juce::AudioBuffer<float> (1, numSamples), 0, numSamples);
    }

    void testMatching()
    {
        beginTest ("a moved file is recognised by name, folders and length");

        const ScopedHome home;

        for (auto* file : { "found/Drums/kick.wav", "found/Bass/kick.wav", "found/pad.aif", "found/.hidden/secret.wav" })
            home.createFile (file);

        createSound (home.folder.getChildFile ("found/a/hit.wav"), 100);
        createSound (home.folder.getChildFile ("found/b/hit.wav"), 200);
        createSound (home.folder.getChildFile ("found/c/hit.wav"), 200);
        home.folder.createSymbolicLink (home.folder.getChildFile ("found/again"), true); // would go round for ever

        struct Case { WantedFile wanted; const char* found; };

        for (const auto& c : { Case { { "/old/Kits/Bass/kick.wav" }, "found/Bass/kick.wav" },
                               Case { { "D:\\Kits\\DRUMS\\Kick.WAV" }, "found/Drums/kick.wav" },
                               Case { { "/old/kick.wav" }, "found/Bass/kick.wav" },
                               Case { { "/old/hit.wav", 200 }, "found/b/hit.wav" },
                               Case { { "/old/hit.wav" }, "found/a/hit.wav" },
                               Case { { "/old/pad.wav" }, nullptr },
                               Case { { "/old/secret.wav" }, nullptr },
                               Case { { "" }, nullptr } })
        {
            const auto found = FileSearch::findAll (
                { c.wanted }, { home.folder.getChildFile ("none"), home.folder.getChildFile ("found") });
            expect (found.front() == (c.found != nullptr ? home.folder.getChildFile (c.found) : juce::File()),
                    c.wanted.path + ": " + found.front().getFullPathName());
        }
    }

    void testRelinking()
    {
        beginTest ("missing samples are found and relinked in one step; a cancelled search keeps what it found");

        const ScopedHome home;
        const auto present = home.createFile ("present.wav");
        home.createFile (".config/Vantrel/GuiAssets/Samples/Drums/library.wav");
        home.createFile ("first/one.wav");
        home.createFile ("second/two.wav");

        auto project = createBlankAppState();
        auto layer = project.getChildWithName (IDs::INSTRUMENT).getChildWithName (IDs::PRESET).getChildWithName (IDs::LAYER);

        for (const auto& path : { present.getFullPathName(), juce::String ("/gone/library.wav"),
                                  juce::String ("/gone/one.wav"), juce::String ("/gone/two.wav") })
            layer.appendChild ({ IDs::SAMPLE, { { IDs::sampleFilePath, path }, { IDs::sampleName, "shown name" } } }, nullptr);

        const auto missing = findMissingSamples (getSampleReferences (project));
        expectEquals ((int) missing.size(), 2);

        const auto first = home.folder.getChildFile ("first"), second = home.folder.getChildFile ("second");
        const auto found = FileSearch::findAll ({ missing[0].file, missing[1].file }, { first, second },
                                                [&] (const juce::File& folder) { return folder != second; });

        expectEquals (relinkFiles (missing, found, "Relink Samples"), 1);
        expectEquals (layer.getChild (2)[IDs::sampleFilePath].toString(), first.getChildFile ("one.wav").getFullPathName());
        expectEquals (layer.getChild (2)[IDs::sampleName].toString(), juce::String ("shown name"));
        expectEquals (layer.getChild (3)[IDs::sampleFilePath].toString(), juce::String ("/gone/two.wav"));

        expectEquals (RUndoManager::get()->getUndoDescription(), juce::String ("Relink Samples"));
        RUndoManager::undoLast();
        expectEquals (layer.getChild (2)[IDs::sampleFilePath].toString(), juce::String ("/gone/one.wav"));
        RUndoManager::deleteInstance();
    }

    void testImages()
    {
        beginTest ("a picture is missing when neither its file nor a copy in the project is there");

        const ScopedHome home;
        const auto present = home.createFile ("Documents/present.png").getFullPathName();
        const juce::ValueTree project { IDs::VANTREL_STATE, {},
                                        { { IDs::GUI, { { IDs::bgImageName, "present" }, { IDs::bgImagePath, present } },
            { { IDs::KNOB, { { IDs::stripImageName, "gone" }, { IDs::stripImagePath, "/gone/gone.png" } } },
              { IDs::KNOB, { { IDs::stripImageName, "My Knob" }, { IDs::stripImagePath, "/gone/My Knob.png" } } },
              { IDs::IMAGES, {}, { { "My_Knob", {} } } } } } } };

        const auto missing = findMissingImages (project);
        expectEquals ((int) missing.size(), 1);
        expectEquals (missing[0].name, juce::String ("gone"));
    }
};

static MissingFilesTests missingFilesTests;
