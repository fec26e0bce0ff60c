/*
 * Makes a font file with names of the test's choosing by patching the embedded Roboto data and
 * writing it out. Text is overwritten in place, so nothing in the file moves and its offsets stay
 * valid; this is why both names must keep their length.
 */
#include "tests/support/TestFonts.h"

#include <RobotoFontData.h>

void renameInFont (juce::MemoryBlock& font, const juce::String& from, const juce::String& to)
{
    jassert (from.length() == to.length());
    auto* bytes = static_cast<char*> (font.getData());

    for (size_t step = 1; step <= 2; ++step)
    {
        // At step 2 the bytes between the characters are neither compared nor changed.
        for (size_t i = 0; i + step * (size_t) from.length() <= font.getSize(); ++i)
        {
            const auto matches = [&]
            {
                for (size_t c = 0; c < (size_t) from.length(); ++c)
                    if (bytes[i + c * step] != (char) from[(int) c])
                        return false;

                return true;
            };

            if (matches())
                for (size_t c = 0; c < (size_t) from.length(); ++c)
                    bytes[i + c * step] = (char) to[(int) c];
        }
    }
}

juce::File createFont (const juce::File& file, const juce::String& family, const juce::String& style)
{
    // The block is a copy, so the embedded data stays as it is.
    juce::MemoryBlock font (RobotoFontData::roboto_ttf, (size_t) RobotoFontData::roboto_ttfSize);
    renameInFont (font, "Roboto", family);
    renameInFont (font, "Regular", style);
    file.create();
    file.replaceWithData (font.getData(), font.getSize());
    return file;
}
