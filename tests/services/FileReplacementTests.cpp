#include "services/FileReplacement.h"
#include "tests/support/ScopedHome.h"

#include <sys/stat.h>

struct FileReplacementTests final : public juce::UnitTest
{
    FileReplacementTests() : juce::UnitTest ("Replacing files", "services") {}

    void runTest() override
    {
        const ScopedHome home;
        const auto text = [] (const char* content)
        {
            return [content] (juce::OutputStream& stream) { return stream.writeText (content, false, false, nullptr); };
        };

        beginTest ("a link stays, and the file it leads to is replaced");
        const auto file = home.createFile ("synced/song.vntrl", "old");
        const auto link = home.folder.getChildFile ("song.vntrl"), linkToLink = home.folder.getChildFile ("b.vntrl");
        expect (juce::File::createSymbolicLink (link, "synced/song.vntrl", false));
        expect (link.createSymbolicLink (linkToLink, false));

        expect (replaceFile (linkToLink, text ("new")));
        expect (link.isSymbolicLink() && linkToLink.isSymbolicLink());
        expectEquals (file.loadFileAsString(), juce::String ("new"));

        file.deleteFile();
        expect (replaceFile (link, text ("again")), "also when that file is gone");
        expectEquals (file.loadFileAsString(), juce::String ("again"));

        const auto folderLink = home.folder.getChildFile ("songs");
        expect (link.getSiblingFile ("disk/studio/songs").createDirectory()
                && juce::File::createSymbolicLink (folderLink, "disk/studio/songs", false));
        const auto shared = home.createFile ("disk/studio/shared/song.vntrl", "old");
        expect (juce::File::createSymbolicLink (folderLink.getChildFile ("song.vntrl"), "../shared/song.vntrl", false));
        expect (replaceFile (folderLink.getChildFile ("song.vntrl"), text ("new")), "also through a folder that is a link");
        expectEquals (shared.loadFileAsString(), juce::String ("new"));

        beginTest ("a private file stays private");
        chmod (file.getFullPathName().toRawUTF8(), 0600);
        expect (replaceFile (link, text ("secret")));

        struct stat status {};
        expect (stat (file.getFullPathName().toRawUTF8(), &status) == 0);
        expectEquals ((int) (status.st_mode & 0777), 0600);

        beginTest ("what a crash leaves behind is hidden, and no project");
        expect (! replaceFile (file, [&] (auto&)
        {
            for (const auto& other : file.getParentDirectory().findChildFiles (juce::File::findFiles, false))
                expect (other == file
                         || (other.getFileName().startsWithChar ('.') && ! other.hasFileExtension ("vntrl")));

            return false;
        }));
        expectEquals (file.getParentDirectory().getNumberOfChildFiles (juce::File::findFiles), 1);

        beginTest ("any name can be written");

        for (const auto& fileName : { juce::String ("~wave"), juce::String::repeatedString ("n", 255) })
        {
            const juce::File odd (home.folder.getFullPathName() + "/" + fileName), linkToOdd = home.folder.getChildFile ("odd");
            expect (replaceFile (odd, text ("new")), fileName);
            expectEquals (odd.loadFileAsString(), juce::String ("new"));

            expect (juce::File::createSymbolicLink (linkToOdd, fileName, true) && replaceFile (linkToOdd, text ("linked")), fileName);
            expectEquals (odd.loadFileAsString(), juce::String ("linked"));
        }
    }
};

static FileReplacementTests fileReplacementTests;
