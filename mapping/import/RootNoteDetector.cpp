#include "mapping/import/RootNoteDetector.h"

#include "mapping/import/NoteNames.h"

RootNoteDetector::Root RootNoteDetector::detectRootNoteForFile (const juce::File& file, juce::AudioFormatReader& reader)
{
    if (const auto note = findMidiNoteWord (file.getFileNameWithoutExtension()); note >= 0)
        return { note, true };

    if (const auto note = pitchDetector.detectPitch (reader).note; note >= 0)
        return { note };

    for (const auto& name : { file.getFileName(), file.getParentDirectory().getFileName() })
        if (const auto note = extractMidiNoteFromText (name); note >= 0)
            return { note };

    return {};
}
