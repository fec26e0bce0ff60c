#include "services/ComposedText.h"

#include <juce_graphics/fonts/harfbuzz/hb.h>

juce::String composeLetters (const juce::String& text)
{
    auto* letters = hb_unicode_funcs_get_default();
    std::vector<juce::juce_wchar> composed;
    size_t base = 0;      // where the letter stands to which accents belong
    unsigned lastPlace = 0; // of an accent that stays behind it: one at the same place can't get past

    for (const auto character : text)
    {
        const auto place = (unsigned) hb_unicode_combining_class (letters, (hb_codepoint_t) character);
        const auto isAdjacent = composed.size() == base + 1;
        hb_codepoint_t both = 0;

        if (! composed.empty() && (isAdjacent || lastPlace < place)
             && hb_unicode_compose (letters, (hb_codepoint_t) composed[base], (hb_codepoint_t) character, &both))
        {
            composed[base] = (juce::juce_wchar) both;
            continue;
        }

        if (place == 0)
            base = composed.size();

        lastPlace = place;
        composed.push_back (character);
    }

    composed.push_back (0);
    return juce::String (juce::CharPointer_UTF32 (composed.data()));
}
