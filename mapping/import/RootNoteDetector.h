#pragma once

#include "mapping/import/PitchDetector.h"

/** Tells which note a file holds: by a note name in its own, by listening, else by any letter and digit in its name
    or its folder's. */
class RootNoteDetector
{
public:
    struct Root
    {
        int note = -1;          // -1 when nothing tells
        bool isCertain = false; // a word of the file's name begins with it
    };

    /** The reader is the file's own, and has not been read from. */
    Root detectRootNoteForFile (const juce::File&, juce::AudioFormatReader&);

private:
    PitchDetector pitchDetector;
};
