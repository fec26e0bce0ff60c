#pragma once

/** One of the readers of files that may come from anywhere. */
struct FileReader
{
    const char* name;

    /** Reads the file and uses what was in it, as the program would. */
    void (*use) (const juce::MemoryBlock& file);

    /** Whole files to begin with. */
    std::vector<juce::MemoryBlock> (*createFiles)();
};

extern const std::array<FileReader, 6> fileReaders;
