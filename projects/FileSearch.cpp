#include "projects/FileSearch.h"

#include "services/FileUtil.h"

/** One file can't be two recordings: where nothing but the length speaks for it, it is neither. */
static void removeDoubtful (const std::vector<WantedFile>& wanted, std::vector<juce::File>& results)
{
    const auto isGuess = [&] (size_t i)
    {
        return wanted[i].lengthInSamples.has_value() && countEqualFolders (results[i].getFullPathName(), wanted[i].path) == 0;
    };

    std::map<juce::File, juce::StringArray> meantBy;

    for (size_t i = 0; i < results.size(); ++i)
        if (isGuess (i))
            meantBy[results[i]].addIfNotAlreadyThere (wanted[i].path);

    for (size_t i = 0; i < results.size(); ++i)
        if (isGuess (i) && meantBy[results[i]].size() > 1)
            results[i] = juce::File();
}

void FileSearch::scan (const juce::File& folder, const ShouldGoOn& shouldGoOn)
{
    scanned = folder;
    std::vector<juce::File> open { folder };

    while (! open.empty())
    {
        const auto current = open.back();
        open.pop_back();

        if (shouldGoOn != nullptr && ! shouldGoOn (current))
            return;

        for (const auto& entry : juce::RangedDirectoryIterator (current, false, "*", juce::File::findFilesAndDirectories))
        {
            const auto file = entry.getFile();

            if (! entry.isDirectory())
                filesByName[file.getFileName().toLowerCase()].push_back (file);
            else if (! entry.isHidden() && ! file.isSymbolicLink())
                open.push_back (file);
        }
    }
}

juce::File FileSearch::find (const WantedFile& wanted) const
{
    const auto found = filesByName.find (FileUtil::getFileName (wanted.path).toLowerCase());

    return found == filesByName.end() ? juce::File() : findMeantFile (wanted, found->second, scanned);
}

std::vector<juce::File> FileSearch::findAll (const std::vector<WantedFile>& wanted,
                                             const juce::Array<juce::File>& folders, const ShouldGoOn& shouldGoOn)
{
    std::vector<juce::File> results (wanted.size());
    bool goesOn = true;

    for (const auto& folder : folders)
    {
        if (! goesOn || std::none_of (results.begin(), results.end(), [] (const auto& file) { return file == juce::File(); }))
            break;

        FileSearch search;
        search.scan (folder, [&] (const juce::File& current)
        {
            goesOn = shouldGoOn == nullptr || shouldGoOn (current);
            return goesOn;
        });

        for (size_t i = 0; i < wanted.size(); ++i)
            if (results[i] == juce::File())
                results[i] = search.find (wanted[i]);
    }

    removeDoubtful (wanted, results);
    return results;
}
