#include "app/project/ChangesOutside.h"

#include "app/pages/Pages.h"
#include "engine/SamplerProcessor.h"
#include "services/AutomaticChange.h"
#include "services/FileUtil.h"
#include "services/SoundFiles.h"

ChangesOutside::ChangesOutside (juce::ValueTree liveProject, SamplerProcessor& processor, Pages& allPages)
    : live (std::move (liveProject)), sampler (processor), pages (allPages)
{
}

void ChangesOutside::look()
{
    shouldLookAgain = std::exchange (isLooking, true);

    if (shouldLookAgain)
        return;

    const auto timesOfCopies = InterfacePictures (live.getChildWithName (IDs::GUI)).getFiles();

    jobs.start ("Edited files", [sounds = sampler.getFiles(), seen = pictureVersions, timesOfCopies] (const auto& shouldStop)
    {
        return find (sounds, seen, timesOfCopies, shouldStop);
    },
    [this] (const Found& found)
    {
        use (found);
        isLooking = false;

        if (shouldLookAgain)
            look();
    });
}

ChangesOutside::Found ChangesOutside::find (FileVersions sounds, FileVersions seen, const std::map<juce::File, juce::int64>& timesOfCopies,
                                            const BackgroundJobs::ShouldStop& shouldStop)
{
    Found found;

    for (const auto& [file, time] : timesOfCopies)
    {
        if (shouldStop())
            return {};

        // A file that is older than the copy may be another one of that name. Once seen, it is this one that changes.
        const auto before = seen.find (file);
        const auto isNewer = time > 0 && file.getLastModificationTime().toMilliseconds() > time;
        found.pictureVersions[file] = before != seen.end() ? before->second : isNewer ? FileVersion() : FileVersion (file);
    }

    auto known = found.pictureVersions;
    known.insert (sounds.begin(), sounds.end());

    for (const auto& [file, version] : findEditedFiles (known, shouldStop))
    {
        if (shouldStop())
            return {};

        // What can't be read keeps its old sound or picture, and is looked at again the next time
        if (sounds.count (file) > 0)
        {
            if (const auto reader = openSound (file))
            {
                found.sounds[file] = version;
                found.numFrames[file] = (int) juce::jmin ((juce::int64) std::numeric_limits<int>::max(), reader->lengthInSamples);
            }
        }
        else if (const auto copy = PictureCopy::read (file); copy.data.isNotEmpty())
        {
            found.pictures[file] = copy;
            found.pictureVersions[file] = version;
        }
    }

    return found;
}

void ChangesOutside::use (const Found& found)
{
    pictureVersions = found.pictureVersions;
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
