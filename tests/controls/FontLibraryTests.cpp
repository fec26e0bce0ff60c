/*
 * Checks how fonts are found in a folder, looked up by name, stored in a project's tree and loaded
 * from it again. Each test works in a home folder of its own, puts its fonts there first, and then
 * takes a reference on the library, which gives its fonts up with the last reference. Several font
 * files are copies of an intact one with a single part damaged on purpose.
 */
#include "controls/FontLibrary.h"
#include "model/IDs.h"
#include "model/interface/InterfaceTree.h"
#include "services/FileUtil.h"
#include "tests/support/ScopedHome.h"
#include "tests/support/TestFonts.h"

namespace
{
    struct LibraryInUse
    {
        LibraryInUse()     { FontLibrary::addRef(); }
        ~LibraryInUse()    { FontLibrary::removeRef(); }
    };

    // Making one is all a test does to be told of updates; destroying it has to end that, even in
    // the middle of a round of calls.
    struct Listener final : public FontLibrary::Listener
    {
        explicit Listener (std::function<void()> callback) : onUpdate (std::move (callback)) {}
        void assetFontsUpdated (std::vector<AssetFont>&) override    { onUpdate(); }
        std::function<void()> onUpdate;
    };

    /** What one of a font's tables holds. */
    char* findTable (juce::MemoryBlock& font, std::string_view name)
    {
        auto* bytes = static_cast<char*> (font.getData());
        // A directory entry is the four-letter tag, a checksum, the offset and the length, so the
        // offset stands 8 bytes after the start of the tag. The tag must occur in the font, and
        // first in its directory.
        const auto* record = bytes + std::string_view (bytes, font.getSize()).find (name);
        return bytes + juce::ByteOrder::bigEndianInt (record + 8);
    }
}

struct FontLibraryTests final : public juce::UnitTest
{
    FontLibraryTests() : juce::UnitTest ("Font library", "controls") {}

    void runTest() override
    {
        testFolder();
        testLookUp();
        testEmbedding();
        testFontsOfProjects();
        testImports();
    }

    void testFolder()
    {
        beginTest ("the Fonts folder may hold links in circles and files that are no fonts");

        const ScopedHome home;
        const auto fonts = FileUtil::getAssetsFile().getChildFile ("Fonts");
        const auto elsewhere = home.folder.getChildFile ("elsewhere");
        const auto font = createFont (fonts.getChildFile ("first/a.ttf"), "Qobotx", "Regular");
        createFont (elsewhere.getChildFile ("b.ttf"), "Zobotx", "Regular");
        fonts.getChildFile ("readme.txt").replaceWithText ("no font");
        fonts.getChildFile ("empty.ttf").create();

        juce::MemoryBlock data;
        font.loadFileAsData (data);
        fonts.getChildFile ("cut.ttf").replaceWithData (data.getData(), 5000);

        const auto write = [&] (const juce::String& fileName, const juce::MemoryBlock& bytes)
        {
            fonts.getChildFile (fileName).replaceWithData (bytes.getData(), bytes.getSize());
        };

        // Copies of the intact font, so that each file has one fault and is turned down for that
        // alone.
        auto noTable = data, noCharacters = data, noStyle = data;
        renameInFont (noTable, "cmap", "xmap");
        write ("no table.ttf", noTable);

        std::fill_n (findTable (noCharacters, "cmap") + 2, 2, '\0'); // the number of its parts
        write ("no characters.ttf", noCharacters);

        auto* table = findTable (noStyle, "name");

        // Entries of the name table follow a header of 6 bytes and take 12 bytes each, with the
        // kind at 6; the header's second number is their count. Kinds 2 and 17 name the style.
        // Setting the high byte turns 2 into 0x7f02, so no style name is left.
        for (auto* entry = table + 6; entry < table + 6 + 12 * juce::ByteOrder::bigEndianShort (table + 2); entry += 12)
            if (const auto kind = juce::ByteOrder::bigEndianShort (entry + 6); kind == 2 || kind == 17)
                entry[6] = 0x7f;

        write ("no style.ttf", noStyle);

        auto noHeight = data;
        // Ascent and descent are two 16-bit numbers, high byte first, behind a version of 4 bytes.
        // Here they become 4 and 0.
        auto* lineHeight = findTable (noHeight, "hhea") + 4;
        std::fill_n (lineHeight, 4, '\0');
        lineHeight[1] = 4; // of 2,048: letters would be 500 times as high as their line
        write ("no height.ttf", noHeight);

        // The link is the argument, and it points at the object of the call. Fonts/second leads
        // elsewhere, where the link across leads back to first, and first/up leads to Fonts
        // itself, so a search that follows blindly goes round in circles.
        expect (elsewhere.createSymbolicLink (fonts.getChildFile ("second"), true));
        expect (fonts.createSymbolicLink (fonts.getChildFile ("first/up"), true));
        expect (fonts.getChildFile ("first").createSymbolicLink (elsewhere.getChildFile ("across"), true));

        const LibraryInUse library;
        juce::StringArray found;

        for (const auto& asset : FontLibrary::getAssetFonts())
            found.add (asset.fullName);

        // Qobotx can also be reached as second/across/a.ttf but is listed once; the damaged fonts
        // are left out.
        expectEquals (found.joinIntoString (","), juce::String ("Qobotx Regular,Zobotx Regular"));
    }

    void testLookUp()
    {
        beginTest ("a name finds system fonts first, then the font itself, then one of the same family, else the default font");

        const ScopedHome home;
        const auto fonts = FileUtil::getAssetsFile().getChildFile ("Fonts");
        createFont (fonts.getChildFile ("1.ttf"), "Qobotx", "Regular");
        createFont (fonts.getChildFile ("2.ttf"), "Qobotx", "Boldest");
        createFont (fonts.getChildFile ("3.ttf"), "Zobotx", "Boldest");

        {
            const LibraryInUse library;
            // Braces are needed: with round brackets this line would declare a function.
            const juce::Font defaultFont { juce::FontOptions() };

            struct Case { juce::String name, typeface, style; };

            // There is no Thinnest, so another Qobotx steps in, and the bare family name Zobotx
            // finds its only style. Case matters: zobotx, like the empty name, gives the default
            // font.
            for (const auto& c : { Case { "Qobotx Regular", "Qobotx", "Regular" }, Case { "Qobotx Boldest", "Qobotx", "Boldest" },
                                   Case { "Qobotx Thinnest", "Qobotx", "Regular" },
                                   Case { "Zobotx Boldest", "Zobotx", "Boldest" }, Case { "Zobotx", "Zobotx", "Boldest" },
                                   Case { "zobotx", defaultFont.getTypefaceName(), defaultFont.getTypefaceStyle() },
                                   Case { "", defaultFont.getTypefaceName(), defaultFont.getTypefaceStyle() } })
            {
                const auto font = FontLibrary::getFont (c.name, 23.0f);
                expectEquals (font.getTypefaceName(), c.typeface, c.name);
                expectEquals (font.getTypefaceStyle(), c.style, c.name);
                expectEquals (font.getHeight(), 23.0f);
            }

            if (const auto system = juce::Font::findAllTypefaceNames(); ! system.isEmpty())
                expectEquals (FontLibrary::getFont (system[0], 9.0f).getTypefaceName(), system[0]);

            expect (FontLibrary::getLibraryTypefaceNames().contains ("Qobotx Boldest"));
        }

        expect (FontLibrary::getAssetFonts().empty(), "released with the last reference");
    }

    void testEmbedding()
    {
        beginTest ("a project carries each font that it uses once, however often it is saved");

        const ScopedHome home;
        createFont (FileUtil::getAssetsFile().getChildFile ("Fonts/q.ttf"), "Qobotx", "Regular");
        auto library = std::make_unique<LibraryInUse>();

        auto gui = createBlankGUIState();
        const auto addLabel = [&] (const juce::String& typeface)
        {
            gui.appendChild (createCustomLabelState (0, 0, 0, 0, 9, 9, "ffffffff", "text", 15.0f, typeface), nullptr);
        };
        addLabel ("Qobotx Regular");
        gui.appendChild (createCustomDropDownState (0, 0, 0, 0, 9, 9, {}, {}, {}, {}, {}, "Some System Font", false), nullptr);
        addLabel ("Qobotx Regular");

        for (int save = 0; save < 3; ++save)
        {
            if (save == 2) // on a computer without the font
            {
                // The last reference has to go before the font is looked for again, as the library
                // would otherwise still have it loaded. What the third round embeds must then come
                // from the tree itself.
                library.reset();
                FileUtil::getAssetsFile().getChildFile ("Fonts/q.ttf").deleteFile();
                library = std::make_unique<LibraryInUse>();
            }

            FontLibrary::embedFontsToValueTree (gui);
            std::vector<juce::ValueTree> fonts;

            for (const auto& child : gui)
                if (child.hasType (IDs::FONT))
                    fonts.push_back (child);

            // Three uses name two fonts. The unknown one gets an entry as well, with the text that
            // JUCE writes for an empty block: the size 0, a dot and no data.
            expectEquals ((int) fonts.size(), 2);
            expectEquals (fonts[0][IDs::fontName].toString(), juce::String ("Qobotx Regular"));
            expectEquals (fonts[0][IDs::fontFileExtension].toString(), juce::String (".ttf"));
            expectEquals (FontLibrary::getFontFromTree (fonts[0]).getTypefaceName(), juce::String ("Qobotx"));
            expectEquals (fonts[1][IDs::fontName].toString(), juce::String ("Some System Font"));
            expectEquals (fonts[1][IDs::fontData].toString(), juce::String ("0."));
        }

        const auto defaultName = juce::Font (juce::FontOptions()).getTypefaceName();

        // The text is a size in bytes, a dot and the data at six bits a letter. These have no dot,
        // no data, a negative or far too large size, or, with 12 * 6 / 8 = 9 bytes, a well-formed
        // block that is no font.
        for (const auto* damaged : { "", "0.", "12", "-1.abc", "2000000000.abc", "9.abcdefghijkl" })
        {
            const auto font = FontLibrary::getFontFromTree ({ IDs::FONT, { { IDs::fontData, damaged } } });
            expectEquals (font.getTypefaceName(), defaultName, damaged);
        }
    }

    void testFontsOfProjects()
    {
        beginTest ("a project keeps a font whose file is gone, and brings it to a computer that has another one of its name");

        const ScopedHome home;
        const auto file = createFont (home.folder.getChildFile ("mine.ttf"), "Qobotx", "Boldest");
        auto gui = createBlankGUIState();
        gui.appendChild (createCustomLabelState (0, 0, 0, 0, 9, 9, "ffffffff", "text", 15.0f, "Qobotx Boldest"), nullptr);
        juce::ValueTree saved;
        juce::MemoryBlock data;
        file.loadFileAsData (data);

        {
            const LibraryInUse library;
            expect (FontLibrary::importUserAssetFont (file));
            file.deleteFile();

            for (int save = 0; save < 2; ++save)
            {
                // A fresh copy without fonts each time, so the data cannot come from the save
                // before; with the file deleted, it has to come from the library.
                saved = gui.createCopy();
                FontLibrary::embedFontsToValueTree (saved);
                expectEquals (saved.getChildWithName (IDs::FONT)[IDs::fontData].toString(), data.toBase64Encoding());
            }
        }

        const auto namesake = createFont (FileUtil::getAssetsFile().getChildFile ("Fonts/other.ttf"), "Qobotx", "Boldest");
        // Bytes added at the end change the data but not the names, which tells the two files
        // apart.
        namesake.appendText ("other");
        const LibraryInUse library;
        FontLibrary::loadProjectFonts (saved);
        // The names are equal, so the typefaces themselves are compared: the project's own font
        // has to win over the one in the folder.
        expect (FontLibrary::getFont ("Qobotx Boldest", 9.0f).getTypefacePtr() != FontLibrary::getAssetFonts().front().font.getTypefacePtr());
        FontLibrary::embedFontsToValueTree (saved);
        expectEquals (saved.getChildWithName (IDs::FONT)[IDs::fontData].toString(), data.toBase64Encoding());
    }

    void testImports()
    {
        beginTest ("imported fonts come back with their project, and views hear of them");

        const ScopedHome home;
        const auto font = createFont (home.folder.getChildFile ("mine.ttf"), "Qobotx", "Regular");
        const LibraryInUse library;

        int numCalls = 0;
        // In the order of making, one round gives 3 calls: second, first and third count
        // themselves, and the two others each delete one that has already been called.
        auto second = std::make_unique<Listener> ([&] { ++numCalls; });
        const Listener first ([&] { ++numCalls; }), deletesAnother ([&] { second.reset(); });
        auto third = std::make_unique<Listener> ([&] { ++numCalls; });
        const Listener deletesTheNext ([&] { third.reset(); });

        auto gui = createBlankGUIState();
        // The tree is passed by value, but a ValueTree refers to shared data, so the node is added
        // to the caller's tree.
        const auto add = [] (juce::ValueTree node, const juce::String& path)
        {
            node.appendChild ({ IDs::IMPORTEDFONT, { { IDs::importedFontPath, path } } }, nullptr);
        };
        add (gui, font.getFullPathName());
        add (gui, home.createFile ("text.ttf").getFullPathName());
        add (gui, home.folder.getChildFile ("gone.ttf").getFullPathName());
        add (gui, "not/absolute.ttf");
        add (gui.getChildWithName (IDs::LAYERS), font.getFullPathName()); // only the interface's own children count
        FontLibrary::loadImportedFonts (gui);

        expectEquals ((int) FontLibrary::getAssetFonts().size(), 1);
        expectEquals (numCalls, 3);
        expect (! FontLibrary::isValidFontFile (juce::File ("/a/font.TTF"))
                && ! FontLibrary::isValidFontFile (juce::File ("/a/font.woff")));
    }
};

static FontLibraryTests fontLibraryTests;
