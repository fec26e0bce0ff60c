#include "plugin/instrument/SampleFolders.h"

#include "model/IDs.h"
#include "model/instrument/RecordingName.h"
#include "services/FileUtil.h"

#include <map>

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

        void locateAll (juce::ValueTree node)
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
        using Folders = std::vector<juce::File>;

        juce::File find (const juce::String& path)
        {
            const auto name = FileUtil::getFileName (path);

            if (name.isEmpty())
                return {};

            const auto homes = findHomes (path, name);

            if (const auto file = findIn (homes, name); file != juce::File())
                return file;

            if (const auto file = name != path ? FileUtil::getFile (path) : juce::File(); file.existsAsFile())
                return file;

            if (RecordingName (name).fingerprint.isEmpty()) // others have a "C3.wav", too
                return {};

            const auto [known, isNew] = foundElsewhere.try_emplace (path);

            if (isNew)
                known->second = findElsewhere (RecordingName (name), name, homes);

            return known->second;
        }

        /** The folders in which the file of this name is surely the one that is meant. */
        Folders findHomes (const juce::String& path, const juce::String& name) const
        {
            if (name == path)
                return { bundleSamples };

            Folders homes;
            const auto slashed = "/" + path.replaceCharacter ('\\', '/');

            for (const auto& pack : packs)
                if (presetFile.isAChildOf (pack))
                    homes.push_back (pack.getChildFile ("Samples"));

            for (const auto& pack : packs)
                if (slashed.contains ("/" + pack.getFileName() + "/Samples/"))
                    homes.push_back (pack.getChildFile ("Samples"));

            return homes;
        }

        static juce::File findIn (const Folders& folders, const juce::String& name)
        {
            for (const auto& folder : folders)
                if (folder != juce::File())
                    if (const auto file = folder.getChildFile ("./" + name); file.existsAsFile()) // a name may start with ~
                        return file;

            return {};
        }

        juce::File findElsewhere (const RecordingName& wanted, const juce::String& name, const Folders& homes)
        {
            Folders all { bundleSamples };

            for (const auto& pack : packs)
                all.push_back (pack.getChildFile ("Samples"));

            if (const auto file = findIn (all, name); file != juce::File())
                return file;

            for (const auto& folder : all)
                for (const auto& [file, shipped] : getRecordings (folder))
                    if (shipped.fingerprint == wanted.fingerprint) // its maker has renamed it
                        return file;

            using Kinship = RecordingName::Kinship;

            // its home decides first, so that no other pack changes or silences a song
            for (const auto& [folders, kinship] : { std::pair (&homes, Kinship::certain), std::pair (&homes, Kinship::possible),
                                                    std::pair (&std::as_const (all), Kinship::certain) })
                if (const auto edits = findEdits (wanted, *folders, kinship); ! edits.empty())
                    return edits.size() == 1 ? edits.begin()->second : juce::File();

            return {};
        }

        /** By fingerprint, as packs may share a recording. */
        std::map<juce::String, juce::File> findEdits (const RecordingName& wanted, const Folders& folders, RecordingName::Kinship kinship)
        {
            std::map<juce::String, juce::File> edits;

            for (const auto& folder : folders)
                for (const auto& [file, shipped] : getRecordings (folder))
                    if (shipped.isEditOf (wanted) == kinship)
                        edits.emplace (shipped.fingerprint, file);

            return edits;
        }

        using Recordings = std::vector<std::pair<juce::File, RecordingName>>;

        const Recordings& getRecordings (const juce::File& folder)
        {
            const auto [known, isNew] = recordings.try_emplace (folder);

            if (isNew && folder != juce::File())
                for (const auto& file : folder.findChildFiles (juce::File::findFiles, false))
                    known->second.emplace_back (file, RecordingName (file.getFileName()));

            return known->second;
        }

        const juce::File bundleSamples, presetFile;
        juce::Array<juce::File> packs;
        std::map<juce::File, Recordings> recordings;
        std::map<juce::String, juce::File> foundElsewhere; // by stored path: many zones play one sample
    };
}

void SampleFolders::locateSamples (juce::ValueTree preset) const
{
    SampleSearch (*this, preset).locateAll (preset);
}
