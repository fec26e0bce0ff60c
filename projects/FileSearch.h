#pragma once

#include "services/MovedFiles.h"

#include <map>

/** Looks through folders for files that moved. Any one thread.

    A file matches by its name, with extension, in any case. findMeantFile decides whether it is the one that is meant.
*/
class FileSearch
{
public:
    /** Called now and then with the folder being read; false ends the search, and what was found so far counts. */
    using ShouldGoOn = std::function<bool (const juce::File& folder)>;

    /** Leaves out hidden folders and links to folders. */
    void scan (const juce::File& folder, const ShouldGoOn& shouldGoOn = {});

    /** A file that doesn't exist when there is none. */
    juce::File find (const WantedFile& wanted) const;

    /** Scans the folders one after another until all files are found. One result for each wanted file. */
    static std::vector<juce::File> findAll (const std::vector<WantedFile>& wanted, const juce::Array<juce::File>& folders,
                                            const ShouldGoOn& shouldGoOn = {});

private:
    const std::vector<juce::File>& findNamesakes (const WantedFile&) const;

    juce::File scanned;
    std::map<juce::String, std::vector<juce::File>> filesByName; // in lower case
};
