#include "plugin/instrument/SampleFolders.h"

#include "model/IDs.h"
#include "services/FileUtil.h"

namespace
{
    class SampleSearch
    {
    public:
        SampleSearch (const SampleFolders& folders, const juce::ValueTree& preset)
            : bundleSamples (folders.bundleSamples),
              presetFile (FileUtil::getFile (preset[IDs::presetSourceFile].toString())),
              packs (folders.expansions.findChildFiles (juce::File::findDirectories, false))
        {
            packs.sort();
        }

        void locateAll (juce::ValueTree node) const
        {
            if (node.hasType (IDs::SAMPLE))
            {
                node.setProperty (IDs::sampleFilePath, find (node[IDs::sampleFilePath].toString()).getFullPathName(), nullptr);

                for (const auto& property : { IDs::hasBeenCopied, IDs::sampleIsEncrypted }) // they lead to the maker's folders
                    node.removeProperty (property, nullptr);
            }

            for (const auto& child : node)
                locateAll (child);
        }

    private:
        juce::File find (const juce::String& path) const
        {
            const auto name = FileUtil::getFileName (path);

            if (name.isEmpty())
                return {};

            const auto inFolder = [&] (const juce::File& folder)
            {
                return folder != juce::File() ? folder.getChildFile ("./" + name) : juce::File(); // a name may start with ~
            };

            std::vector<juce::File> candidates;
            const auto addPacks = [&] (auto&& isWanted)
            {
                for (const auto& pack : packs)
                    if (isWanted (pack))
                        candidates.push_back (inFolder (pack.getChildFile ("Samples")));
            };

            const auto slashed = "/" + path.replaceCharacter ('\\', '/');
            addPacks ([&] (const juce::File& pack) { return presetFile.isAChildOf (pack); });
            addPacks ([&] (const juce::File& pack) { return slashed.contains ("/" + pack.getFileName() + "/Samples/"); });
            candidates.push_back (name == path ? inFolder (bundleSamples) : FileUtil::getFile (path));
            addPacks ([] (const juce::File&) { return true; });
            candidates.push_back (inFolder (bundleSamples));

            const auto found = std::find_if (candidates.begin(), candidates.end(), [] (const auto& file) { return file.existsAsFile(); });
            return found != candidates.end() ? *found : juce::File();
        }

        const juce::File bundleSamples, presetFile;
        juce::Array<juce::File> packs;
    };
}

void SampleFolders::locateSamples (juce::ValueTree preset) const
{
    SampleSearch (*this, preset).locateAll (preset);
}
