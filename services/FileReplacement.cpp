#include "services/FileReplacement.h"

#include <filesystem>

static std::filesystem::path getPath (const juce::File& file)
{
    return (const char8_t*) file.getFullPathName().toRawUTF8();
}

juce::TemporaryFile createReplacement (const juce::File& target)
{
    auto file = target;

    for (int numLinks = 0; file.isSymbolicLink() && numLinks < 40; ++numLinks)
        file = file.getLinkedTarget();

    return { file, file.getSiblingFile (".vantrel-" + juce::Uuid().toString() + ".tmp") };
}

bool replaceFile (const juce::File& file, const std::function<bool (juce::OutputStream&)>& write)
{
    if (file == juce::File() || file.isDirectory())
        return false;

    const auto replacement = createReplacement (file);
    const auto& temporary = replacement.getFile();

    {
        juce::FileOutputStream stream { temporary, 16384 };

        if (! stream.openedOk())
            return false;

        std::error_code error;

        if (const auto old = std::filesystem::status (getPath (file), error); std::filesystem::exists (old))
            std::filesystem::permissions (getPath (temporary), old.permissions(), error);

        if (! write (stream))
            return false;

        stream.flush();

        // a disk that gets full in the middle of the last write shows only in the file's length
        if (stream.getStatus().failed() || temporary.getSize() != stream.getPosition())
            return false;
    }

    return replacement.overwriteTargetFileWithTemporary();
}
