#pragma once

#include "mapping/import/PitchDetector.h"

/** Tells which note a file holds: by its name, by its folder's name, else by listening. */
class RootNoteDetector
{
public:
    struct Root
    {
        int note = -1;          // -1 when nothing tells
        bool isCertain = false; // the file's name has it as a word of its own
    };

    /** The reader is the file's own, and has not been read from. */
    Root detectRootNoteForFile (const juce::File&, juce::AudioFormatReader&);

private:
    PitchDetector pitchDetector;
};
