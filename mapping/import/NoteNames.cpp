#include "mapping/import/NoteNames.h"

namespace
{
    bool isDigit (juce::juce_wchar c)    { return c >= '0' && c <= '9'; }

    struct NoteName
    {
        int length = 0; // 0 when there is none
        int note = -1;
    };

    NoteName readNoteName (const juce::String& text, int start)
    {
        constexpr int semitonesFromA[] { 9, 11, 0, 2, 4, 5, 7 };

        auto next = text.getCharPointer() + start;
        const auto letter = juce::CharacterFunctions::toUpperCase (*next);

        if (letter < 'A' || letter > 'G')
            return {};

        auto length = 1;
        ++next;

        const auto take = [&] (bool isWanted)
        {
            if (isWanted)
            {
                ++next;
                ++length;
            }

            return isWanted;
        };

        const auto accidental = take (*next == '#') ? 1 : take (*next == 'b' || *next == 'B') ? -1 : 0;
        const auto sign = take (*next == '-') ? -1 : 1;

        if (! isDigit (*next))
            return {};

        auto octave = 0;

        for (int i = 0; i < 2 && isDigit (*next); ++i)
        {
            octave = octave * 10 + (int) (*next - '0');
            take (true);
        }

        const auto note = semitonesFromA[letter - 'A'] + accidental + 12 * (sign * octave + 2);
        return { length, juce::isPositiveAndBelow (note, 128) ? note : -1 };
    }
}

int getMidiNoteFromNoteString (const juce::String& name)    { return readNoteName (name, 0).note; }

int extractMidiNoteFromText (const juce::String& text)
{
    for (int i = 0, end = text.length(); i < end; ++i)
        if (const auto name = readNoteName (text, i); name.length > 0)
            return name.note;

    return -1;
}

int findMidiNoteWord (const juce::String& text)
{
    for (int i = 0, end = text.length(); i < end; ++i)
        if (i == 0 || ! juce::CharacterFunctions::isLetterOrDigit (text[i - 1]))
            if (const auto name = readNoteName (text, i); name.note >= 0 && ! isDigit (text[i + name.length]))
                return name.note;

    return -1;
}
