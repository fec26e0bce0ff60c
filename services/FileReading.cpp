#include "services/FileReading.h"

#include "services/FilePath.h"

/** Negative for anything but a regular file. */
static juce::int64 getSize (const juce::File& file)
{
    const auto path = toPath (file);
    std::error_code error;

    if (! std::filesystem::is_regular_file (path, error))
        return -1;

    const auto size = std::filesystem::file_size (path, error);
    return error ? -1 : (juce::int64) size;
}

bool hasContent (const juce::File& file)    { return getSize (file) > 0; }

std::unique_ptr<juce::InputStream> openFile (const juce::File& file)
{
    const auto size = getSize (file);

    if (size < 0)
        return {};

    auto stream = std::make_unique<juce::FileInputStream> (file);

    if (! stream->openedOk())
        return {};

    return std::make_unique<juce::SubregionStream> (stream.release(), 0, size, true);
}

juce::MemoryBlock loadFile (const juce::File& file)
{
    juce::MemoryBlock data;
    const auto size = getSize (file);

    if (size <= 0 || size > std::numeric_limits<int>::max())
        return data;

    if (const auto stream = openFile (file))
    {
        data.setSize ((size_t) size);
        data.setSize ((size_t) juce::jmax (0, stream->read (data.getData(), (int) size)));
    }

    return data;
}
