#include "services/Trash.h"
#include "tests/support/FullDisk.h"
#include "tests/support/ScopedHome.h"

#if JUCE_LINUX

struct TrashTests final : public juce::UnitTest
{
    TrashTests() : juce::UnitTest ("Trash", "services") {}

    void runTest() override
    {
        beginTest ("a file from another disk gets into the trash whole, or stays where it was");

        const ScopedHome home;
        const auto trash = home.folder.getChildFile (".local/share/Trash");
        const juce::File memory ("/dev/shm"); // a disk of its own
        const auto file = memory.getNonexistentChildFile ("vantrel-trash", ".txt");
        const auto text = juce::String::repeatedString ("x", 5000);
        const juce::ScopeGuard leaveNothing { [&file] { file.deleteFile(); } };
        expect (file.replaceWithText (text));

        {
            const FullDisk disk (1000);
            expect (! moveToTrash (file));
        }

        expect (file.loadFileAsString() == text);

        for (const auto* folder : { "files", "info" })
            expectEquals (trash.getChildFile (folder).getNumberOfChildFiles (juce::File::findFiles), 0, folder);

        expect (moveToTrash (file) && ! file.exists());
        expect (trash.getChildFile ("files").getChildFile (file.getFileName()).loadFileAsString() == text);
    }
};

static TrashTests trashTests;

#endif
