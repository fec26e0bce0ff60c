#include "library/templates/NewProjects.h"
#include "model/IDs.h"
#include "model/interface/InterfacePictures.h"
#include "model/interface/InterfaceTree.h"
#include "projects/InterfaceAssets.h"
#include "projects/ProjectSaving.h"
#include "services/FileUtil.h"
#include "services/RUndoManager.h"
#include "services/TreeFiles.h"
#include "tests/support/ScopedHome.h"

namespace
{
    juce::String utf8 (const char* text)    { return juce::CharPointer_UTF8 (text); }

    juce::File createPicture (const juce::File& file, juce::Colour colour)
    {
        juce::Image image { juce::Image::ARGB, 8, 8, true, juce::SoftwareImageType() };
        image.clear (image.getBounds(), colour);

        file.create();
        juce::FileOutputStream stream { file };
        stream.setPosition (0);
        stream.truncate();
        juce::PNGImageFormat().writeImageToStream (image, stream);
        return file;
    }

    juce::ValueTree addKnob (juce::ValueTree project, const juce::File& picture, const juce::String& name)
    {
        auto gui = project.getChildWithName (IDs::GUI);
        auto knob = createCustomKnobState (0, 0, 0, 0, 54, 54, picture.getFullPathName(), name, 8, 8, "Drive", false);
        gui.appendChild (knob, nullptr);
        return knob;
    }

    /** The colour of the picture that the project itself holds for the knob. */
    juce::Colour getStoredColour (const juce::ValueTree& project, const juce::ValueTree& knob)
    {
        const auto entry = project.getChildWithName (IDs::GUI)
                               .getChildWithName (IDs::IMAGES)
                               .getChildWithName (knob[IDs::stripImageName].toString());
        juce::MemoryBlock bytes;
        bytes.fromBase64Encoding (entry[IDs::imageData].toString());
        return juce::ImageFileFormat::loadFrom (bytes.getData(), bytes.getSize()).getPixelAt (4, 4);
    }
}

struct ProjectSavingTests final : public juce::UnitTest
{
    ProjectSavingTests() : juce::UnitTest ("Saving projects", "projects") {}

    void runTest() override
    {
        testDifficultNames();
        testEqualNames();
        testEditedPicture();
        testReplacedPicture();
        testDamagedPicture();
        testUndoAfterSave();
        testPlainSamples();
    }

    void testDifficultNames()
    {
        beginTest ("a project holds its pictures, whatever they are called, and doesn't grow");

        const ScopedHome home;
        const auto file = home.folder.getChildFile ("project.vntrl");
        auto project = createBlankAppState();

        const std::pair<juce::String, juce::Colour> pictures[] { { "My Knob 64.png", juce::Colours::red },
                                                                 { "808.png", juce::Colours::blue },
                                                                 { utf8 ("\xc3\xa4 b;c.png"), juce::Colours::lime },
                                                                 { utf8 ("\xe3\x83\x8e\xe3\x83\x96.png"),
                                                                   juce::Colours::yellow } };
        juce::Array<juce::ValueTree> knobs;

        for (const auto& [pictureName, colour] : pictures)
        {
            const auto picture = createPicture (home.folder.getChildFile ("art").getChildFile (pictureName), colour);
            knobs.add (addKnob (project, picture, picture.getFileNameWithoutExtension()));
        }

        auto preset = project.getChildWithName (IDs::INSTRUMENT).getChildWithName (IDs::PRESET);
        preset.setProperty ("Level|Left", 0.5, nullptr);

        expect (saveProjectFile (project, file));
        const auto firstSize = file.getSize();
        expect (saveProjectFile (project, file));
        expect (file.getSize() <= firstSize);

        home.folder.getChildFile ("art").deleteRecursively();
        auto reopened = loadInstrumentFromDisk (file);
        expect (saveProjectFile (reopened, file));
        expect (file.getSize() <= firstSize);

        reopened = loadInstrumentFromDisk (file);
        preset.removeProperty ("Level|Left", nullptr); // no file can hold it, and nothing reads it
        expect (reopened.isValid());
        expectEquals (reopened.toXmlString(), createSelfContainedCopy (project).toXmlString());

        for (int i = 0; i < knobs.size(); ++i)
            expect (getStoredColour (reopened, knobs[i]) == pictures[i].second, pictures[i].first);

        expect (! saveProjectFile (project, file.getChildFile ("below.vntrl")));
        expectEquals (loadInstrumentFromDisk (file).toXmlString(), reopened.toXmlString());
    }

    void testEqualNames()
    {
        beginTest ("two pictures of one name stay two");

        const ScopedHome home;
        auto project = createBlankAppState();
        const auto first  = createPicture (home.folder.getChildFile ("a/knob.png"), juce::Colours::red);
        const auto second = createPicture (home.folder.getChildFile ("b/knob.png"), juce::Colours::blue);
        const juce::ValueTree knobs[] { addKnob (project, first, "knob"), addKnob (project, second, "knob"),
                                        addKnob (project, first, "knob") };

        const auto check = [&]
        {
            const juce::Colour expected[] { juce::Colours::red, juce::Colours::blue, juce::Colours::red };

            for (int i = 0; i < 3; ++i)
                expect (getStoredColour (project, knobs[i]) == expected[i], "knob " + juce::String (i));
        };

        embedInterfaceImages (project);
        check();
        const auto numImages = project.getChildWithName (IDs::GUI).getChildWithName (IDs::IMAGES).getNumChildren();

        first.deleteFile(); // its copy in the project is the only one left
        embedInterfaceImages (project);
        check();
        expectEquals (project.getChildWithName (IDs::GUI).getChildWithName (IDs::IMAGES).getNumChildren(), numImages);

        createPicture (second, juce::Colours::green);
        embedInterfaceImages (project);
        expect (getStoredColour (project, knobs[1]) == juce::Colours::green, "an edited picture is taken anew");
    }

    void testEditedPicture()
    {
        beginTest ("a picture that was written since the project took it is taken anew; an older one of its name isn't");

        const ScopedHome home;
        const auto picture = home.folder.getChildFile ("knob.png");
        auto project = createBlankAppState();
        const auto knob = addKnob (project, picture, "knob");

        struct Case { juce::Colour colour; int secondsAgo; juce::Colour stored; };

        for (const auto& c : { Case { juce::Colours::red, 2000, juce::Colours::red }, Case { juce::Colours::blue, 1000, juce::Colours::blue },
                               Case { juce::Colours::green, 3000, juce::Colours::blue } })
        {
            createPicture (picture, c.colour);
            expect (picture.setLastModificationTime (juce::Time::getCurrentTime() - juce::RelativeTime::seconds (c.secondsAgo)));
            embedInterfaceImages (project);
            expect (getStoredColour (project, knob) == c.stored, juce::String (c.secondsAgo));
        }
    }

    void testReplacedPicture()
    {
        beginTest ("undo brings a picture back that was replaced before a save and whose file is gone; the file holds what is shown");

        const ScopedHome home;
        auto project = createBlankAppState();
        auto gui = project.getChildWithName (IDs::GUI);
        auto knob = addKnob (project, {}, {});

        const auto choose = [&] (const char* path, juce::Colour colour)
        {
            const auto picture = createPicture (home.folder.getChildFile (path), colour);
            RUndoManager::newTransaction ("Choose");
            knob.setProperty (IDs::stripImageName, InterfacePictures (gui).take (picture), RUndoManager::get())
                .setProperty (IDs::stripImagePath, picture.getFullPathName(), RUndoManager::get());
            picture.deleteFile();
        };

        choose ("a/knob.png", juce::Colours::red);
        choose ("b/knob.png", juce::Colours::blue);

        const auto file = home.folder.getChildFile ("project.vntrl");
        expect (saveProjectFile (project, file));
        expect (getStoredColour (loadInstrumentFromDisk (file), knob) == juce::Colours::blue);
        expectEquals (loadInstrumentFromDisk (file).getChildWithName (IDs::GUI).getChildWithName (IDs::IMAGES).getNumChildren(), 1);

        RUndoManager::undoLast();
        expect (saveProjectFile (project, file));
        expect (getStoredColour (loadInstrumentFromDisk (file), knob) == juce::Colours::red);
        RUndoManager::deleteInstance();
    }

    void testDamagedPicture()
    {
        beginTest ("a damaged picture file, or another one of that name, doesn't cost the good copy");

        const ScopedHome home;
        auto project = createBlankAppState();
        const auto picture = createPicture (home.folder.getChildFile ("knob.png"), juce::Colours::red);
        const auto knob = addKnob (project, picture, "knob");
        embedInterfaceImages (project);

        juce::MemoryBlock bytes;
        picture.loadFileAsData (bytes);
        picture.replaceWithData (bytes.getData(), 20);
        embedInterfaceImages (project);
        expect (getStoredColour (project, knob) == juce::Colours::red);

        picture.deleteFile();
        createPicture (FileUtil::getAssetsFile().getChildFile ("knob.png"), juce::Colours::blue);
        embedInterfaceImages (project);
        expect (getStoredColour (project, knob) == juce::Colours::red);
    }

    void testUndoAfterSave()
    {
        beginTest ("undo after a save takes back what the user did last");

        const ScopedHome home;
        auto project = createBlankAppState();
        auto gui = project.getChildWithName (IDs::GUI);
        gui.removeChild (gui.getChildWithName (IDs::IMAGES), nullptr);

        for (int i = 0; i < 3; ++i)
        {
            RUndoManager::newTransaction ("Add Label");
            gui.appendChild (createLabelState (i, 0, 0, 0, 1000, 600, 15.0f, "Label " + juce::String (i)), RUndoManager::get());
        }

        const auto file = home.folder.getChildFile ("project.vntrl");
        expect (saveProjectFile (project, file));
        expect (loadInstrumentFromDisk (file).getChildWithName (IDs::GUI).getChildWithName (IDs::FONT).isValid(),
                "the file holds the fonts");

        RUndoManager::undoLast();
        juce::StringArray texts;

        for (const auto& child : gui)
            if (child.hasType (IDs::LABEL))
                texts.add (child[IDs::text].toString());

        expectEquals (texts.joinIntoString (","), juce::String ("Label 0,Label 1"));
        RUndoManager::deleteInstance();
    }

    void testPlainSamples()
    {
        beginTest ("samples that an export copied are plain files again");

        auto project = createBlankAppState();
        juce::ValueTree sample {
            IDs::SAMPLE,
            { { IDs::hasBeenCopied, true }, { IDs::sampleIsEncrypted, true }, { IDs::sampleEncryptionKey, "key" } }
        };
        project.getChildWithName (IDs::INSTRUMENT)
            .getChildWithName (IDs::PRESET)
            .getChildWithName (IDs::LAYER)
            .appendChild (sample, nullptr);

        markSamplesAsPlainFiles (project);
        expect (! (bool) sample[IDs::hasBeenCopied] && ! (bool) sample[IDs::sampleIsEncrypted]);
        expectEquals (sample[IDs::sampleEncryptionKey].toString(), juce::String ("none"));
    }
};

static ProjectSavingTests projectSavingTests;
