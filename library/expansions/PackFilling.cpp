#include "library/expansions/PackFilling.h"

#include "library/expansions/PackPaths.h"
#include "model/IDs.h"
#include "model/instrument/SampleParameters.h"
#include "model/instrument/TestValues.h"
#include "services/FileUtil.h"

namespace
{
    /** Many controls show one picture and many zones play one sample: each file is compared with the pack's only once. */
    class FileCopies
    {
    public:
        using Copy = juce::File (Expansion::*) (const juce::File&) const;

        FileCopies (const Expansion& packToFill, Copy copyFunction) : pack (packToFill), copy (copyFunction) {}

        /** A path whose file is gone or can't be copied stays as it is. */
        void bringIntoPack (juce::ValueTree node)
        {
            for (const auto& property : getFilePathProperties())
                if (const auto source = findSource (node, property); source.existsAsFile())
                    if (const auto target = getCopy (source); target != juce::File())
                        node.setProperty (property, target.getFullPathName(), nullptr);

            for (const auto& child : node)
                bringIntoPack (child);
        }

        bool wereAllMade() const
        {
            return std::none_of (copies.begin(), copies.end(), [] (const auto& made) { return made.second == juce::File(); });
        }

    private:
        static juce::File findSource (const juce::ValueTree& node, const juce::Identifier& property)
        {
            if (node.hasType (IDs::SAMPLE) && property == IDs::sampleFilePath)
                return SampleParameters (node).getSampleAudioFile(); // the one that sounds, wherever it was found

            return FileUtil::getFile (node[property].toString());
        }

        juce::File getCopy (const juce::File& source)
        {
            const auto [found, isNew] = copies.try_emplace (source);

            if (isNew)
                found->second = (pack.*copy) (source);

            return found->second;
        }

        const Expansion& pack;
        const Copy copy;
        std::map<juce::File, juce::File> copies;
    };
}

bool addPresetsToPack (const Expansion& pack, const std::vector<juce::ValueTree>& presets)
{
    FileCopies samples (pack, &Expansion::copySampleToExpansion);
    juce::StringArray written;
    auto areAllSaved = true;

    for (const auto& original : presets)
    {
        const auto preset = original.createCopy();
        removeTestValues (preset);
        samples.bringIntoPack (preset);

        const auto base = Expansion::getSafeFileName (preset.getProperty (IDs::presetName, "Preset"));
        auto name = base;

        for (int number = 2; written.contains (name, true); ++number) // most disks ignore the case
            name = base + " " + juce::String (number);

        written.add (name);
        areAllSaved &= pack.savePreset (preset, name + ".xml");
    }

    return areAllSaved && samples.wereAllMade();
}

bool addSkinToPack (const Expansion& pack, const juce::ValueTree& gui)
{
    const auto skin = gui.createCopy();
    pack.getImagesFolder().createDirectory();

    FileCopies pictures (pack, &Expansion::copyImageToExpansion);
    pictures.bringIntoPack (skin);
    return pack.saveGUISkin (skin) && pictures.wereAllMade();
}
