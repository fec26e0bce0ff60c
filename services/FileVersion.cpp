#include "services/FileVersion.h"

#include "services/FilePath.h"

FileVersion::FileVersion (const juce::File& file)
{
    const auto path = toPath (file);
    std::error_code error;

    if (! std::filesystem::is_regular_file (path, error))
        return;

    const auto bytes = std::filesystem::file_size (path, error);
    size = error ? 0 : (juce::int64) bytes;
    time = std::filesystem::last_write_time (path, error);

    if (error)
        time = {};
}

bool FileVersion::isSettled() const
{
    return std::filesystem::file_time_type::clock::now() - time > std::chrono::seconds (3);
}

juce::int64 FileVersion::getHashWith (const juce::File& file) const
{
    return (file.getFullPathName() + "\n" + juce::String (size) + "\n"
            + juce::String ((juce::int64) time.time_since_epoch().count())).hashCode64();
}
