#include "projects/FileSearch.h"

#include "services/FileUtil.h"
#include "services/SoundFiles.h"

static juce::StringArray getPathParts (const juce::String& path)
{
    return juce::StringArray::fromTokens (path.replaceCharacter ('\\', '/'), "/", {});
}

static int countEqualParts (const juce::String& path, const juce::String& otherPath)
{
    const auto a = getPathParts (path), b = getPathParts (otherPath);
    int count = 0;

    while (count < a.size() && count < b.size() && a[a.size() - 1 - count].equalsIgnoreCase (b[b.size() - 1 - count]))
        ++count;

    return count;
}

static juce::int64 readLength (const juce::File& file)
{
    const auto reader = openSound (file);
    return reader != nullptr ? reader->lengthInSamples : -1;
}

void FileSearch::scan (const juce::File& folder, const ShouldGoOn& shouldGoOn)
{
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

    if (found == filesByName.end())
        return {};

    std::vector<juce::File> best;
    int mostParts = 0;

    for (const auto& file : found->second)
    {
        const auto parts = countEqualParts (file.getFullPathName(), wanted.path);

        if (parts > mostParts)
        {
            mostParts = parts;
            best.clear();
        }

        if (parts == mostParts)
            best.push_back (file);
    }

    std::sort (best.begin(), best.end()); // folders are read in no order

    if (best.size() > 1 && wanted.lengthInSamples > 0)
        for (const auto& file : best)
            if (readLength (file) == wanted.lengthInSamples)
                return file;

    return best.front();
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

    return results;
}
