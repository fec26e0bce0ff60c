#include "services/ComposedText.h"

#include <juce_graphics/fonts/harfbuzz/hb.h>

namespace
{
    struct Letters
    {
        /** Where an accent stands on its letter; 0 for what is none. */
        unsigned getPlace (hb_codepoint_t character) const    { return (unsigned) hb_unicode_combining_class (functions, character); }

        void takeApart (hb_codepoint_t character, std::vector<hb_codepoint_t>& parts) const
        {
            hb_codepoint_t first = 0, second = 0;

            if (! hb_unicode_decompose (functions, character, &first, &second))
                return parts.push_back (character);

            takeApart (first, parts);

            if (second != 0)
                parts.push_back (second);
        }

        /** Accents at different places may be typed in any order. */
        void sortAccents (std::vector<hb_codepoint_t>& parts) const
        {
            const auto isAccent = [this] (auto character) { return getPlace (character) != 0; };

            for (auto start = parts.begin(); (start = std::find_if (start, parts.end(), isAccent)) != parts.end();)
            {
                const auto end = std::find_if_not (start, parts.end(), isAccent);
                std::stable_sort (start, end, [this] (auto a, auto b) { return getPlace (a) < getPlace (b); });
                start = end;
            }
        }

        hb_unicode_funcs_t* functions = hb_unicode_funcs_get_default();
    };
}

juce::String composeLetters (const juce::String& text)
{
    const Letters letters;
    std::vector<hb_codepoint_t> parts;

    for (const auto character : text)
        letters.takeApart ((hb_codepoint_t) character, parts);

    letters.sortAccents (parts);

    std::vector<juce::juce_wchar> composed;
    size_t base = 0;        // where the letter stands to which accents belong
    unsigned lastPlace = 0; // of an accent that stays behind it: one at the same place can't get past

    for (const auto character : parts)
    {
        const auto place = letters.getPlace (character);
        const auto isAdjacent = composed.size() == base + 1;
        hb_codepoint_t both = 0;

        if (! composed.empty() && (isAdjacent || lastPlace < place)
             && hb_unicode_compose (letters.functions, (hb_codepoint_t) composed[base], character, &both))
        {
            composed[base] = (juce::juce_wchar) both;
            continue;
        }

        if (place == 0)
            base = composed.size();

        lastPlace = place;
        composed.push_back ((juce::juce_wchar) character);
    }

    composed.push_back (0);
    return juce::String (juce::CharPointer_UTF32 (composed.data()));
}
