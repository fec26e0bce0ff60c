#pragma once

#include <filesystem>

/** For the standard library, in any script and on every system. */
inline std::filesystem::path toPath (const juce::File& file)
{
    return (const char8_t*) file.getFullPathName().toRawUTF8();
}
