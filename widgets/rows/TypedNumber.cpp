#include "widgets/rows/TypedNumber.h"

std::optional<double> readTypedNumber (const juce::String& text)
{
    const auto plain = text.trim().replaceCharacter (',', '.');
    const auto digits = plain.substring (plain.startsWithChar ('-') || plain.startsWithChar ('+') ? 1 : 0);

    if (! juce::CharacterFunctions::isDigit (digits[digits.startsWithChar ('.') ? 1 : 0]))
        return {};

    auto rest = plain.getCharPointer();
    const auto number = juce::CharacterFunctions::readDoubleValue (rest);
    const auto unit = juce::String (rest).trim().toLowerCase();
    const auto value = unit == "k" || unit == "khz" ? number * 1000.0 : number;

    return std::isfinite (value) ? std::optional (value) : std::nullopt;
}
