#include "app/project/ChangesOutside.h"

#include "app/pages/Pages.h"
#include "engine/SamplerProcessor.h"
#include "services/AutomaticChange.h"
#include "services/FileUtil.h"
#include "services/SoundFiles.h"

static void addRecordings (const juce::ValueTree& node, std::vector<juce::String>& paths)
{
    if (node.hasType (IDs::SAMPLE))
        paths.push_back (node[IDs::sampleFilePath]);

    for (const auto& child : node)
        addRecordings (child, paths);
}

ChangesOutside::ChangesOutside (juce::ValueTree liveProject, SamplerProcessor& processor, Pages& allPages)
    : live (std::move (liveProject)), sampler (processor), pages (allPages)
{
}

void ChangesOutside::look()
{
    shouldLookAgain = std::exchange (isLooking, true);

    if (shouldLookAgain)
        return;

    Named named { InterfacePictures (live.getChildWithName (IDs::GUI)).getFiles(), {} };
    addRecordings (live.getChildWithName (IDs::INSTRUMENT), named.recordings);

    jobs.start ("Edited files", [named = std::move (named), played = sampler.getFiles(), before = seen] (const auto& shouldStop)
    {
        return find (named, played, before, shouldStop);
    },
    [this] (const Found& found)
    {
        use (found);
        isLooking = false;

        if (shouldLookAgain)
            look();
    });
}

ChangesOutside::Found ChangesOutside::find (const Named& named, const FileVersions& played, const FileVersions& seen,
                                            const BackgroundJobs::ShouldStop& shouldStop)
{
    Found found;
    found.all = played;

    const auto add = [&] (const juce::File& file, bool isKnownToBeEdited)
    {
        const auto before = seen.find (file);

        if (found.all.count (file) == 0)
            found.all[file] = before != seen.end() ? before->second : isKnownToBeEdited ? FileVersion() : FileVersion (file);
    };

    for (const auto& [file, time] : named.pictures)
    {
        if (shouldStop())
            return {};

        // A file that is older than the copy may be another one of that name. Once seen, it is this one that changes.
        add (file, time > 0 && file.getLastModificationTime().toMilliseconds() > time);
    }

    for (const auto& path : named.recordings)
    {
        if (shouldStop())
            return {};

        if (const auto file = FileUtil::getFile (path); file != juce::File())
            add (file, false);
    }

    for (const auto& [file, version] : findEditedFiles (found.all, shouldStop))
    {
        if (shouldStop())
            return {};

        // What can't be read keeps its old sound or picture, and is looked at again the next time
        if (named.pictures.count (file) == 0)
        {
            if (const auto reader = openSound (file))
            {
                found.all[file] = found.sounds[file] = version;
                found.numFrames[file] = (int) juce::jmin ((juce::int64) std::numeric_limits<int>::max(), reader->lengthInSamples);
            }
        }
        else if (const auto copy = PictureCopy::read (file); copy.data.isNotEmpty())
        {
            found.pictures[file] = copy;
            found.all[file] = version;
        }
    }

    return found;
}

void ChangesOutside::use (const Found& found)
{
    seen = found.all;
    InterfacePictures pictures (live.getChildWithName (IDs::GUI));
    const auto timesOfCopies = pictures.getFiles();

    for (const auto& [file, copy] : found.pictures)
    {
        std::optional<AutomaticChange> noWork;

        if (const auto old = timesOfCopies.find (file); old != timesOfCopies.end() && copy.time > old->second)
            noWork.emplace(); // whoever opens the project again sees the newer file all the same

        pictures.renew (file, copy);
    }

    if (found.sounds.empty())
        return;

    followLengths (found);
    sampler.readAgain (found.sounds);

    if (pages.mappingEditor != nullptr)
        pages.mappingEditor->sampleEditor.filesEdited (found.sounds);
}

/** A sample that was played to its end still is, when the recording has become longer or shorter. */
void ChangesOutside::followLengths (const Found& found)
{
    const std::function<void (juce::ValueTree)> follow = [&] (juce::ValueTree node)
    {
        const auto edited = node.hasType (IDs::SAMPLE) ? found.numFrames.find (FileUtil::getFile (node[IDs::sampleFilePath]))
                                                       : found.numFrames.end();

        if (const int length = node[IDs::sampleLength]; edited != found.numFrames.end() && length > 0)
            for (const auto& property : { IDs::sampleEnd, IDs::loopEnd, IDs::sampleLength })
                if ((int) node[property] == length)
                    node.setProperty (property, edited->second, nullptr);

        for (const auto& child : node)
            follow (child);
    };

    follow (live.getChildWithName (IDs::INSTRUMENT));
}
