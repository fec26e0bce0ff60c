#include "library/presets/PresetMetadata.h"

#include "library/presets/PresetTrees.h"
#include "model/IDs.h"
#include "services/TreeFiles.h"

#include <mutex>
#include <unordered_map>

namespace
{
    PresetMetadata readFromDisk (const juce::File& file)
    {
        const auto root = loadValueTree (file);
        const auto found = findPresetIn (root);
        return PresetMetadata::get (found.isValid() ? found : root, file.getFileNameWithoutExtension());
    }

    /** Menus and browsers list a thousand files anew after each click, of which one has changed. */
    class KnownFiles
    {
    public:
        PresetMetadata get (const juce::File& file, juce::Time time, juce::int64 size)
        {
            const std::scoped_lock oneAtATime (lock);
            auto& known = files[file.getFullPathName()];

            if (! known.isSettled || known.time != time || known.size != size)
                known = { time, size, juce::Time::getCurrentTime() > time + coarsestClock, readFromDisk (file) };

            return known.metadata;
        }

    private:
        struct Known
        {
            juce::Time time;
            juce::int64 size = 0;
            bool isSettled = false; // a file that is younger can change again and keep its time
            PresetMetadata metadata;
        };

        const juce::RelativeTime coarsestClock { 2.0 }; // of file systems
        std::mutex lock;
        std::unordered_map<juce::String, Known> files;
    };
}

PresetMetadata PresetMetadata::read (const juce::File& file)
{
    return read (file, file.getLastModificationTime(), file.getSize());
}

PresetMetadata PresetMetadata::read (const juce::File& file, juce::Time modificationTime, juce::int64 size)
{
    static KnownFiles known;
    return known.get (file, modificationTime, size);
}

PresetMetadata PresetMetadata::get (const juce::ValueTree& preset, const juce::String& standardName)
{
    return { preset.getProperty (IDs::presetName, standardName).toString().trim(), parseTags (preset[IDs::presetTags].toString()),
             preset[IDs::presetFavorite], juce::jlimit (0, 5, (int) preset[IDs::presetRating]) };
}

juce::StringArray PresetMetadata::parseTags (const juce::String& text)
{
    auto tags = juce::StringArray::fromTokens (text.toLowerCase(), ",;|", "\"");
    tags.trim();
    tags.removeEmptyStrings();
    tags.removeDuplicates (false);
    return tags;
}

juce::String PresetMetadata::getText() const
{
    return (favorite ? "* " : "") + (name.isNotEmpty() ? name : juce::String ("Preset"))
         + (rating > 0 ? " (" + juce::String (rating) + "/5)" : juce::String());
}
