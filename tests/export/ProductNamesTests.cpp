#include "export/ProductNames.h"
#include "export/dialogs/ExportSettingsWindow.h"

struct ProductNamesTests final : public juce::UnitTest
{
    ProductNamesTests() : juce::UnitTest ("Names of products", "export") {}

    void runTest() override
    {
        testForms();
        testDistinctness();
        testTyping();
    }

    static juce::String fromUTF8 (const char* text)    { return juce::String::fromUTF8 (text); }

    void testForms()
    {
        beginTest ("a product is known by the same names for ever");

        struct Case { juce::String name, company, identifier, installer; };

        for (const auto& c : { Case { " My Synth! ", "Nova Sound, Ltd.", "com.nova-sound-ltd.my-synth-128adf9710df53bb", "My_Synth!" },
                               Case { fromUTF8 ("\xe9\x9c\xa7"), "Acme", "com.acme.vantrel-3072d84974c4be1f", fromUTF8 ("\xe9\x9c\xa7") },
                               Case { "I", "", "com.vantrel.i-6c8f0b443ea6a95b", "I" },
                               Case { "{app} /\"x\"", "Acme", "com.acme.app-x-43c33a5939655243", "_app__--x--43c33a59" },
                               Case { "A long name, of which no more than a part can be used by Windows" + juce::String::repeatedString (".", 100), "Acme",
                                      "com.acme.a-long-name-of-which-no-more-than-a-part-17ef654144d523e0",
                                      "A_long_name,_of_which_no_more_than_a_part_can_be_used_by_Windows" + juce::String::repeatedString (".", 56)
                                          + "-17ef6541" } })
        {
            expectEquals (createProductIdentifier (c.name, c.company), c.identifier);
            expectEquals (createInstallerName (c.name, c.company), c.installer);
        }
    }

    void testDistinctness()
    {
        beginTest ("two products have one name only where their files would replace each other");

        const auto longName = juce::String::repeatedString (fromUTF8 ("\xe9\x9c\xa7"), 60);
        struct Case { juce::String a, b; bool areOne; };

        for (const auto& c : { Case { fromUTF8 ("\xe9\x9c\xa7"), fromUTF8 ("\xe9\x9b\xa8"), false },
                               Case { fromUTF8 ("Gr\xc3\xb6\xc3\x9f" "e"), fromUTF8 ("Gr\xc3\xbc\xc3\x9f" "e"), false },
                               Case { "Piano", "Piano+", false }, Case { "Bass Machine", "Bass_Machine", false },
                               Case { "Glass EQ", "GlassEQ", false }, Case { "{A}", "A", false },
                               Case { longName + "1", longName + "2", false },
                               Case { "Echo", "ECHO", true }, Case { "A/B", "A:B ", true } })
        {
            expect ((createProductIdentifier (c.a, "Acme") == createProductIdentifier (c.b, "Acme")) == c.areOne, c.a + " " + c.b);
            expect (createInstallerName (c.a, "Acme").equalsIgnoreCase (createInstallerName (c.b, "Acme")) == c.areOne, c.a + " " + c.b);
        }

        expect (createProductIdentifier ("Echo", "Acme") != createProductIdentifier ("Echo", "Bolt"));
    }

    void testTyping()
    {
        beginTest ("a product has one name, however it is typed");

        ExportContext context;
        ExportSettingsWindow window (nullptr, context, ExportPlatform::getCurrent());

        for (const auto* typed : { "Gr\xc3\xb6\xc3\x9f" "e", " Gro\xcc\x88\xc3\x9f" "e ", "Gr\xc3\xb6\xc3\x9f" "e\xe3\x80\x80" })
        {
            window.getTextEditor ("Plugin Name")->setText (fromUTF8 (typed));
            window.syncContextFromControls();
            expectEquals (context.pluginName, fromUTF8 ("Gr\xc3\xb6\xc3\x9f" "e"));
        }
    }
};

static ProductNamesTests productNamesTests;
