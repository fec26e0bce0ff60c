#include "services/FileReplacement.h"

#include <filesystem>

#if ! JUCE_WINDOWS
 #include <sys/stat.h>
 #include <unistd.h>
#endif

static std::filesystem::path getPath (const juce::File& file)
{
    return (const char8_t*) file.getFullPathName().toRawUTF8();
}

/** "../song" in a link counts from where the link really lies, which may itself be reached through one. */
static juce::File getRealFolder (const juce::File& file)
{
    const auto folder = file.getParentDirectory();
    std::error_code error;
    const auto path = std::filesystem::canonical (getPath (folder), error).u8string();
    return error ? folder : juce::File (juce::String::fromUTF8 (reinterpret_cast<const char*> (path.c_str())));
}

/** Who may read and write the old file may do so with the new one. */
static void keepAccess ([[maybe_unused]] const juce::File& oldFile,
                        [[maybe_unused]] const juce::File& newFile)
{
   #if ! JUCE_WINDOWS
    const auto* path = newFile.getFullPathName().toRawUTF8();
    struct stat old {};

    // anybody can keep a group of theirs, and only the administrator another owner
    if (stat (oldFile.getFullPathName().toRawUTF8(), &old) == 0)
        if (chown (path, old.st_uid, old.st_gid) == 0 || chown (path, (uid_t) -1, old.st_gid) == 0)
            chmod (path, old.st_mode & 07777);
   #endif
}

juce::TemporaryFile createReplacement (const juce::File& target)
{
    auto file = target;

    for (int numLinks = 0; file.isSymbolicLink() && numLinks < 40; ++numLinks)
    {
        const auto linked = file.getNativeLinkedTarget();
        file = getRealFolder (file).getChildFile (linked.startsWithChar ('~') ? "./" + linked : linked); // no home folder
    }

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

        keepAccess (file, temporary);

        if (! write (stream))
            return false;

        stream.flush();

        // a disk that gets full in the middle of the last write shows only in the file's length
        if (stream.getStatus().failed() || temporary.getSize() != stream.getPosition())
            return false;
    }

    return replacement.overwriteTargetFileWithTemporary();
}
