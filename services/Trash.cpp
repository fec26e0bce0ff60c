#include "services/Trash.h"

#if JUCE_LINUX

#include "services/FileCopy.h"
#include "services/FilePath.h"
#include "services/FileReplacement.h"

/** The framework's copy to another disk tells success when that is full, and the file would be gone. */
static bool move (const juce::File& file, const juce::File& target)
{
    std::error_code error;
    std::filesystem::rename (toPath (file), toPath (target), error);

    if (! error || (replaceWithCopy (file, target) && file.deleteFile()))
        return true;

    target.deleteFile();
    return false;
}

/** The framework needs a trash that exists, and leaves no note of where a file came from: some desktops then don't show it. */
bool moveToTrash (const juce::File& file)
{
    const juce::File trash ("~/.local/share/Trash");
    const auto files = trash.getChildFile ("files"), notes = trash.getChildFile ("info");

    if (! file.exists() || files.createDirectory().failed() || notes.createDirectory().failed())
        return false;

    const auto target = files.getNonexistentChildFile (file.getFileNameWithoutExtension(), file.getFileExtension());
    const auto note = notes.getChildFile (target.getFileName() + ".trashinfo");
    const auto text = "[Trash Info]\nPath=" + juce::URL::addEscapeChars (file.getFullPathName(), false).replace ("%2F", "/")
                    + "\nDeletionDate=" + juce::Time::getCurrentTime().formatted ("%Y-%m-%dT%H:%M:%S") + "\n";

    if (replaceFile (note, [&] (auto& stream) { return stream.writeText (text, false, false, nullptr); }) && move (file, target))
        return true;

    note.deleteFile();
    return false;
}

#else

bool moveToTrash (const juce::File& file)    { return file.exists() && file.moveToTrash(); }

#endif
