#pragma once

// Note names count C3 as 60; OctaveNaming.h knows of libraries that don't. All of these give -1 when there is no note from 0 to 127.

/** Of a name such as "C3", "f#2" or "Db-1". What follows the octave is ignored. */
int getMidiNoteFromNoteString (const juce::String& name);

/** Of the first thing that looks like a note name, even inside a word: "Vibe1" gives E1. */
int extractMidiNoteFromText (const juce::String& text);

/** Of the first note name that begins a word: "Grand2_C3" gives C3, and so does "C3v12". */
int findMidiNoteWord (const juce::String& text);
