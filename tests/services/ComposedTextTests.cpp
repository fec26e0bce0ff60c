#include "services/ComposedText.h"

struct ComposedTextTests final : public juce::UnitTest
{
    ComposedTextTests() : juce::UnitTest ("Composed text", "services") {}

    void runTest() override
    {
        beginTest ("letters and accents become what a keyboard types");

        struct Case { const char32_t *apart, *composed; };

        for (const auto& c : { Case { U"Gro\u0308\u00dfe", U"Gr\u00f6\u00dfe" }, Case { U"Gr\u00f6\u00dfe", U"Gr\u00f6\u00dfe" },
                               Case { U"\u30db\u309a\u30d4", U"\u30dd\u30d4" }, Case { U"\u1112\u1161\u11ab", U"\ud55c" },
                               Case { U"a\u0323\u0302", U"\u1ead" }, Case { U"q\u0323\u0302", U"q\u0323\u0302" }, // Vietnamese has two
                               Case { U"\u00e2\u0323", U"\u1ead" }, Case { U"\u1e0b\u0323", U"\u1e0d\u0307" },
                               Case { U"\u212b", U"\u00c5" }, Case { U"\u0958", U"\u0915\u093c" }, Case { U"\ud55c", U"\ud55c" },
                               Case { U"\u0308x", U"\u0308x" }, Case { U"", U"" } })
        {
            const auto toString = [] (const char32_t* text) { return juce::String (juce::CharPointer_UTF32 ((const juce::juce_wchar*) text)); };
            expectEquals (composeLetters (toString (c.apart)), toString (c.composed));
        }
    }
};

static ComposedTextTests composedTextTests;
