#include "projects/MissingFiles.h"
#include "services/FileCopy.h"
#include "services/FileReading.h"
#include "services/PictureFiles.h"
#include "services/SoundFiles.h"
#include "services/TreeFiles.h"
#include "services/zip/ZipUnpacking.h"
#include "tests/support/ScopedHome.h"

#include <sys/stat.h>

/** Projects and packs may name anything that the system calls a file. */
struct FileReadingTests final : public juce::UnitTest
{
    FileReadingTests() : juce::UnitTest ("Reading files", "services") {}

    void runTest() override
    {
        const ScopedHome home;

        beginTest ("devices, pipes and the system's endless files are no files: reading them ends at once, with nothing");

        const auto pipe = home.folder.getChildFile ("pipe.png"), link = home.folder.getChildFile ("zero.wav"),
                   copy = home.folder.getChildFile ("copy");
        expect (mkfifo (pipe.getFullPathName().toRawUTF8(), 0600) == 0);
        expect (juce::File ("/dev/zero").createSymbolicLink (link, false));

        for (const auto& file : { pipe, link, juce::File ("/dev/ptmx"), juce::File ("/dev/zero"), juce::File ("/proc/self/pagemap"),
                                  juce::File ("/proc/self/environ"), home.folder, home.folder.getChildFile ("gone"), juce::File() })
        {
            const auto& path = file.getFullPathName();
            expect (! hasContent (file) && loadFile (file).isEmpty(), path);
            expect (openSound (file) == nullptr && ! isEmptySound (file) && ! loadPicture (file).isValid(), path);
            expect (! loadValueTree (file).isValid() && ! unpackZip (file, home.folder), path);
            expect (! replaceWithCopy (file, copy) || copy.getSize() == 0, path);
        }

        beginTest ("a project that names one gets the question about missing files");

        for (const auto* path : { "/dev/ptmx", "/dev/zero", "/proc/self/pagemap" })
        {
            const auto project = parseValueTree ("<VANTREL_STATE><INSTRUMENT><PRESET><LAYER><SAMPLE sampleFilePath='" + juce::String (path)
                                                 + "'/></LAYER></PRESET></INSTRUMENT><GUI bgImageName='a' bgImagePath='" + path
                                                 + "'/></VANTREL_STATE>");
            expectEquals ((int) findMissingSamples (getSampleReferences (project)).size(), 1);
            expectEquals ((int) findMissingImages (project).size(), 1);
        }

        beginTest ("a whole file comes whole, an empty one is copied as it is");

        const auto file = home.createFile ("some.txt", "content"), empty = home.createFile ("empty.txt", "");
        expect (loadFile (file).matches ("content", 7) && hasContent (file) && ! hasContent (empty));
        expect (replaceWithCopy (file, copy) && copy.loadFileAsString() == "content");
        expect (replaceWithCopy (empty, copy) && copy.existsAsFile() && copy.getSize() == 0);
    }
};

static FileReadingTests fileReadingTests;
