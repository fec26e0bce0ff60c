#pragma once

/** Writes a font that no system has. The family has six letters, the style seven. */
juce::File createFont (const juce::File& file, const juce::String& family, const juce::String& style);

/** Replaces a text in a font file, whose table of names holds it with one and with two bytes a character. */
void renameInFont (juce::MemoryBlock& font, const juce::String& from, const juce::String& to);
