#pragma once

/** In UTF-8, each line ended as Windows does, which every system reads. An older file stays unless the new one is whole. */
bool writeTextFile (const juce::File&, const juce::String& text);

/** For between the quotes of a JSON text. Control characters that JSON has no short form for are left out. */
juce::String escapeJsonString (const juce::String& text);
