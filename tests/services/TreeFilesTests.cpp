#include "services/TreeFiles.h"
#include "services/XmlNames.h"
#include "tests/support/FullDisk.h"
#include "tests/support/ScopedHome.h"

struct TreeFilesTests final : public juce::UnitTest
{
    TreeFilesTests() : juce::UnitTest ("Saving trees", "services") {}

    void runTest() override
    {
        testNames();
        testFailures();
        testReading();
        testLongTexts();
    }

    void testNames()
    {
        beginTest ("any name can be stored, and none stops the file from being read");

        struct Case { const char *name, *stored; };

        for (const auto& c : { Case { "default_knob", "default_knob" }, Case { "My Knob 64", "My_Knob_64" }, Case { "808", "_08" },
                               Case { "\xc3\xa4 b;c", "_e4_b_c" }, Case { "\xe3\x83\x8e\xe3\x83\x96", "_30ce_30d6" },
                               Case { "Knob 1 (big)", "Knob_1__big_" }, Case { "\xf0\x9f\x8e\xb9", "_1f3b9" }, Case { "", "image" } })
        {
            const auto stored = getStoredImageName (juce::CharPointer_UTF8 (c.name));
            expectEquals (stored, juce::String (c.stored));
            expectEquals (getStoredImageName (stored), stored);

            const ScopedHome home;
            const auto file = home.folder.getChildFile ("tree.xml");
            juce::ValueTree tree { "IMAGES", {}, { { juce::Identifier (stored), { { "imageScale", 1.0 } } } } };
            expect (saveValueTree (tree, file));
            expect (loadValueTree (file).getChildWithName (stored).isValid(), stored);
        }

        const ScopedHome home;
        const auto file = home.folder.getChildFile ("tree.xml");
        const auto accent = juce::String (juce::CharPointer_UTF8 ("caf\xc3\xa9"));
        const juce::ValueTree tree { "PRESET", { { "Level|Left", 0.5 }, { accent, 1 }, { "kept", "a\n\"<" + accent } } };

        expect (saveValueTree (tree, file));
        expectEquals (loadValueTree (file).toXmlString(), juce::ValueTree ("PRESET", { { "kept", tree["kept"] } }).toXmlString());
    }

    void testFailures()
    {
        beginTest ("a save that fails leaves the old file as it was");

        const ScopedHome home;
        const auto file = home.createFile ("project.vntrl", "the old project");

        // shorter than the stream's buffer, so that only the last flush writes; and longer
        for (const auto length : { 5000, 50000 })
        {
            const juce::ValueTree tree { "VANTREL_STATE", { { "text", juce::String::repeatedString ("x", length) } } };

            {
                const FullDisk limit { 4000 };
                expect (! saveValueTree (tree, file));
            }

            expectEquals (file.loadFileAsString(), juce::String ("the old project"));
            expectEquals (home.folder.getNumberOfChildFiles (juce::File::findFiles), 1, "no remains");

            expect (! saveValueTree (tree, file.getChildFile ("below.vntrl")));
            expectEquals (file.loadFileAsString(), juce::String ("the old project"));

            expect (saveValueTree (tree, file));
            expect (loadInstrumentFromDisk (file).isEquivalentTo (tree));
            file.replaceWithText ("the old project");
        }

        expect (! saveValueTree ({}, file));
        expect (! saveValueTree (juce::ValueTree ("A"), home.folder));
        expect (! loadInstrumentFromDisk (file).isValid());
    }

    void testLongTexts()
    {
        beginTest ("long texts come back whole, whether or not they hold anything to escape; data become the framework's text");

        juce::Random random (1);
        juce::String longest;

        for (const auto numBytes : { 0, 1, 2, 3, 4, 5, 30000 })
        {
            juce::MemoryBlock data ((size_t) numBytes);
            random.fillBitsRandomly (data.getData(), data.getSize());
            longest = getStringFromData (data);
            expectEquals (longest, data.toBase64Encoding());
            expect (getDataFromString (longest) == data || numBytes == 0);
        }

        const ScopedHome home;
        const auto file = home.folder.getChildFile ("tree.xml");
        const juce::ValueTree tree { "GUI", { { "first", longest }, { "second", "a & \"b\"" + longest }, { "third", "short" } },
                                     { { "IMAGES", { { "imageData", longest.toUpperCase() } }, { { "CHILD", { { "last", longest } } } } } } };
        expect (saveValueTree (tree, file));
        expect (loadValueTree (file).isEquivalentTo (tree));
    }

    void testReading()
    {
        beginTest ("endless nesting is refused");
        const auto repeat = [] (const char* text, int times) { return juce::String::repeatedString (text, times); };
        expect (! parseValueTree (repeat ("<a b=\"/>\">", 200000) + repeat ("</a>", 200000)).isValid());
        expect (parseValueTree (repeat ("<a>", 100) + repeat ("<b/>", 2000) + repeat ("</a>", 100)).isValid());

        beginTest ("text that the parser can't take is refused");
        const auto closed = juce::String::repeatedString ("</a>", 60000);
        const auto nested = juce::String::repeatedString ("<a>", 60000) + closed;
        const auto millionLines = juce::String::repeatedString ("&#10;", 1000000);

        struct Bad { const char* what; juce::String text; };

        for (const auto& c : { Bad { "an entity that names itself",
                                     "<!DOCTYPE E [<!ENTITY a \"x&a;\">]><E name=\"&a;\"/>" },
                               Bad { "nesting behind a comment", "<a><!--" + closed + "-->" + nested + "</a>" },
                               Bad { "nesting behind CDATA", "<a><![CDATA[" + closed + "]]>" + nested + "</a>" },
                               Bad { "nesting behind an entity", "<a>&x" + closed + ";" + nested + "</a>" },
                               Bad { "nesting behind a quote", "<a b=\"" + closed + "\">" + nested + "</a>" },
                               Bad { "nesting behind half a tag", "<a b" + closed + ">" + nested + "</a>" },
                               Bad { "an instruction inside", "<a><?x ?>text</a>" }, // never came back
                               Bad { "a tag as an entity", "<a>&<b c=\"1\">;></a>" },
                               Bad { "a value that takes minutes", "<a b=\"" + millionLines + "\"/>" },
                               Bad { "half a number", "<a b=\"&#x\"/>" } })
            expect (! parseValueTree (c.text).isValid(), c.what);

        const auto unusual = "<?xml version=\"1.0\"?>\n<!-- <a> --><a b='\">'><!-- </a> & -->&lt;&#65;<c/></a>\n";
        expectEquals (parseValueTree (unusual).getNumChildren(), 1, "what else XML may hold");

        const juce::ValueTree quoting { "E", { { "name", "<!DOCTYPE" } } };
        expect (parseValueTree (quoting.toXmlString()).isEquivalentTo (quoting), "but a name may hold the word");

        beginTest ("a cut-off file isn't taken for an empty project");

        const ScopedHome home;
        const juce::String whole { "<VANTREL_STATE vantrelVersion=\"2.5.0\"><GUI guiW=\"1000\"/></VANTREL_STATE>" };

        for (int length = 0; length <= whole.length(); ++length)
            expect (loadInstrumentFromDisk (home.createFile ("a.vntrl", whole.substring (0, length))).isValid()
                        == (length == whole.length()),
                    juce::String (length));

        beginTest ("bytes that only look like UTF-8 are read as single letters");

        struct Case { const char* stored; const char* inUTF8; };

        for (const auto& c : { Case { "/Gr\xc3\xbcn/\xe9\x9f\xb3", "/Gr\xc3\xbcn/\xe9\x9f\xb3" },
                               Case { "/\xdc" "ber/a", "/\xc3\x9c" "ber/a" },
                               Case { "/\xc3\xbc/caf\xe9/a", "/\xc3\xbc/caf\xc3\xa9/a" } })
        {
            const auto bytes = std::string ("<a path=\"") + c.stored + "\"/>";
            const auto file = home.folder.getChildFile ("b.xml");
            file.replaceWithData (bytes.data(), bytes.size());
            expect (std::string (loadValueTree (file)["path"].toString().toRawUTF8()) == c.inUTF8, juce::String::fromUTF8 (c.inUTF8));
        }
    }
};

static TreeFilesTests treeFilesTests;
