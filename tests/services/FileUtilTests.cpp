#include "services/FileUtil.h"
#include "tests/support/ScopedHome.h"

struct FileUtilTests final : public juce::UnitTest
{
    FileUtilTests() : juce::UnitTest ("Folders and assets", "services") {}

    void runTest() override
    {
        testSafeNames();
        testFoldersNearProgram();
        testFolders();
        testAssets();
    }

    /** ".config" or "Library". */
    static juce::String getDataPath()
    {
        return juce::File::getSpecialLocation (juce::File::userApplicationDataDirectory).getFileName();
    }

    void testSafeNames()
    {
        beginTest ("a typed name can't lead out of its folder");

        struct Case { const char *name, *part; };

        for (const auto& c : { Case { "My Synth v1.2", "My Synth v1.2" }, Case { "", "_" }, Case { ".", "_" }, Case { "..", "_" },
                               Case { "~", "-" }, Case { "~/x", "--x" }, Case { "a~b", "a~b" }, Case { "../x", "..-x" },
                               Case { "C:\\x", "C--x" }, Case { "/etc", "-etc" },
                               Case { "What? <\"*\">|", "What- ------" }, Case { "Aux", "-Aux" }, Case { "com1.x.wav", "-com1.x.wav" },
                               Case { "Auxiliary", "Auxiliary" }, Case { "Com 1", "Com 1" } })
        {
            expectEquals (FileUtil::safePathPart (c.name), juce::String (c.part));

            const ScopedHome home;
            const auto folder = FileUtil::getPluginAppDataDir ("Company", c.name);
            expect (folder.isDirectory() && folder.getParentDirectory() == home.folder.getChildFile (getDataPath() + "/Company"), c.name);
        }
    }

    void testFoldersNearProgram()
    {
        beginTest ("folders beside the program and in its bundle are its own, others aren't");

        struct Case { const char *program, *existing; bool isFound; };

        for (const auto& c : { Case { "tools/Vantrel", "tools/Assets", true },
                               Case { "tools/Vantrel", "Assets", false },
                               Case { "Vantrel.app/Contents/MacOS/Vantrel", "Vantrel.app/Contents/Resources/Assets", true },
                               Case { "Vantrel.app/Contents/MacOS/Vantrel", "Assets", false },
                               Case { ".vst3/Echo.vst3/Contents/x86_64-linux/Echo.so", "Resources/Assets", false } })
        {
            const ScopedHome home;
            const auto program = home.createFile (c.program), folder = home.folder.getChildFile (c.existing);
            folder.createDirectory();
            const auto found = FileUtil::findFolderNear (program, { "Assets", "Resources/Assets" });
            expect (found == (c.isFound ? folder : juce::File()), c.existing);
        }
    }

    void testFolders()
    {
        beginTest ("every folder is where older versions left it");

        struct Case { std::function<juce::File()> get; const char *existing, *expected; };

        const Case cases[] {
            { FileUtil::getVantrelInstrumentsmacOS, "", "DATA/Application Support/Corvanta/Vantrel/Instruments" },
            { FileUtil::getAudioSettingsFile, "", "DATA/Application Support/Corvanta/Vantrel/Preferences/vantrel_audio_preferences.xml" },
            { FileUtil::getProjectTemplatesDirectory, "", "DATA/Corvanta/Vantrel/ProjectTemplates" },
            { FileUtil::getTemplatesDirectory, "", "DATA/Corvanta/Vantrel/Templates" },
            { [] { return FileUtil::getUserPresetsFolder ("Other", ""); }, "", "DATA/Application Support/Corvanta/Other/Presets" },
            { [] { return FileUtil::getUserFXPresetsFolder ("Vantrel", ""); }, "", "Documents/Vantrel/Presets/FX Chains" },
            { [] { return FileUtil::getUserFXPresetsFolder ("Co", "Plug"); }, "", "Documents/Co/Plug/Presets/FX Chains" },
            { [] { return FileUtil::getUserFXPresetsFolder ("Co", ".."); }, "", "Documents/Co/_/Presets/FX Chains" },
            { [] { return FileUtil::getUserFXPresetsFolder ("Co", "Plug"); }, "Documents/Vantrel/Presets/FX Chains", "Documents/Vantrel/Presets/FX Chains" },
            { [] { return FileUtil::getExpansionsFolder ("Co", "Plug"); }, "Documents/Co/Plug/Expansions", "Documents/Co/Plug/Expansions" },
            { [] { return FileUtil::getExpansionsFolder ("Vantrel", ""); }, "", "Documents/Vantrel/Expansions" },
            { [] { return FileUtil::getPluginAppDataDir ("", ""); }, "", "DATA/Feldmark/VantrelFX" } };

        for (const auto& c : cases)
        {
            const ScopedHome home;

            if (*c.existing != 0)
                home.folder.getChildFile (c.existing).createDirectory();

            const auto file = c.get();
            expectEquals (file.getRelativePathFrom (home.folder), juce::String (c.expected).replace ("DATA", getDataPath()));
            expect (file.exists(), c.expected);
        }

        const ScopedHome home;
        expect (FileUtil::getAssetsFile() == home.folder.getChildFile (getDataPath() + "/Corvanta/Vantrel/Assets"));
        expect (! FileUtil::getAssetsFile().exists());
        expect (FileUtil::getImagesFile() == FileUtil::getAssetsFile().getChildFile ("Images"));
        expect (FileUtil::getBackgroundsFile() == FileUtil::getAssetsFile().getChildFile ("Images/Backgrounds"));
    }

    void testAssets()
    {
        beginTest ("a project's pictures are found, and the user's own comes first");

        const ScopedHome home;
        const auto assets = getDataPath() + "/Corvanta/Vantrel/Assets/";

        for (auto* asset : { "knob.png", "Images/fader.png", "Images/b/led;on,1.png", "Images/a/meter.png", "Images/z/meter.png" })
            home.createFile (assets + asset);

        for (auto* own : { "Art/knob.png", "Documents/knob.png", "Documents/secret.png" })
            home.createFile (own);

        struct Case { const char* what; juce::String stored, found; };
        const auto path = [&] (const char* file) { return home.folder.getChildFile (file).getFullPathName(); };

        for (const auto& c : { Case { "empty", "", "" },
                               Case { "relative", "Images/fader.png", assets + "Images/fader.png" },
                               Case { "relative, out of the assets", "../../../../Art/knob.png", assets + "knob.png" },
                               Case { "in a subfolder", "fader.png", assets + "Images/fader.png" },
                               Case { "first of two by path", "meter.png", assets + "Images/a/meter.png" },
                               Case { "name that would be a search pattern", "led;on,1.png", assets + "Images/b/led;on,1.png" },
                               Case { "own picture named like an asset", path ("Art/knob.png"), "Art/knob.png" },
                               Case { "protected folder, asset of that name", path ("Documents/knob.png"), assets + "knob.png" },
                               Case { "protected folder", path ("Documents/secret.png"), "" },
                               Case { "from another computer", "/Users/ann/art/fader.png", assets + "Images/fader.png" },
                               Case { "from Windows", "C:\\art\\fader.png", assets + "Images/fader.png" },
                               Case { "home of a user who isn't here", "~nobody-here/fader.png", assets + "Images/fader.png" },
                               Case { "no path at all", "~x", "" },
                               Case { "pattern", "*", "" },
                               Case { "folder", "..", "" } })
        {
            const auto file = FileUtil::resolveAssetFile (c.stored);
            expect (file == (c.found.isEmpty() ? juce::File() : home.folder.getChildFile (c.found)),
                    c.what + (": " + file.getFullPathName()));
        }
    }
};

static FileUtilTests fileUtilTests;
