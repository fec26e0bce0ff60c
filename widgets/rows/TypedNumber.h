#pragma once

/** The number that a user means by "12", "-3,5 dB" or "1.2 kHz" (1200). Nothing for a text that begins with none. */
std::optional<double> readTypedNumber (const juce::String& text);
