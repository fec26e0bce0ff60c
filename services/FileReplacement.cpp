#include "services/FileReplacement.h"

bool replaceFile (const juce::File& file, const std::function<bool (juce::OutputStream&)>& write)
{
    if (file == juce::File() || file.isDirectory())
        return false;

    juce::TemporaryFile temporary { file };

    {
        juce::FileOutputStream stream { temporary.getFile(), 16384 };

        if (! stream.openedOk() || ! write (stream))
            return false;

        stream.flush();

        // a disk that gets full in the middle of the last write shows only in the file's length
        if (stream.getStatus().failed() || temporary.getFile().getSize() != stream.getPosition())
            return false;
    }

    return temporary.overwriteTargetFileWithTemporary();
}
