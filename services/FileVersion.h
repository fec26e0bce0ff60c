#pragma once

#include <filesystem>

/** Tells whether a file was written again: two versions of it differ then. Any thread; it asks the disk only when it is made. */
class FileVersion
{
public:
    /** That of a file which isn't there. */
    FileVersion() = default;
    explicit FileVersion (const juce::File&);

    bool operator== (const FileVersion&) const = default;

    /** 0 for anything but a regular file. */
    juce::int64 getSize() const noexcept    { return size; }

    /** False shortly after it was written: it may change once more without a new time, or somebody is still writing it. */
    bool isSettled() const;

    /** Differs with the version, and from file to file. */
    juce::int64 getHashWith (const juce::File&) const;

private:
    juce::int64 size = 0;
    std::filesystem::file_time_type time;
};
