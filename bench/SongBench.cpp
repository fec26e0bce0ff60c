#include "bench/Bench.h"
#include "model/IDs.h"
#include "model/instrument/DefaultTrees.h"
#include "plugin/identity/BundleFileNames.h"
#include "plugin/instrument/SampleFolders.h"
#include "services/TreeFiles.h"
#include "tests/support/ScopedHome.h"

namespace
{
    enum class Version { same, later };

    /** Finds the samples of a song with 400 zones. The later version has each recording in two edited forms, and ten presets. */
    double measure (Version version)
    {
        constexpr int numZones = 400, numPresets = 10;
        const ScopedHome home;
        const auto getName = [] (int zone, int edit)
        {
            const auto original = juce::String::toHexString (zone).paddedLeft ('0', 16);
            return edit == 0 ? "C3_" + original + ".wav"
                             : "C3_" + original + "(2)_" + juce::String::toHexString (zone + edit * numZones).paddedLeft ('0', 16) + ".wav";
        };

        const auto createPreset = [&] (const juce::String& name, int edit)
        {
            auto layer = createLayerState (0, "Layer");

            for (int zone = 0; zone < numZones; ++zone)
                layer.appendChild (createSampleState ({}, zone % 128, { zone % 128, zone % 128 }, { 0, 127 })
                                       .setProperty (IDs::sampleFilePath, getName (zone, edit), nullptr), nullptr);

            return juce::ValueTree (IDs::PRESET, { { IDs::presetName, name } }, { layer });
        };

        juce::ValueTree instrument (IDs::INSTRUMENT);

        for (int i = 0; i < numPresets; ++i)
            instrument.appendChild (createPreset ("Preset " + juce::String (i), version == Version::same ? 0 : 1 + i % 2), nullptr);

        for (int zone = 0; zone < numZones; ++zone)
            for (const auto edit : version == Version::same ? std::vector { 0 } : std::vector { 1, 2 })
                home.createFile ("Samples/" + getName (zone, edit));

        saveValueTree (instrument, home.folder.getChildFile (BundleFileNames::instrumentState));

        const SampleFolders folders { home.folder.getChildFile ("Samples"), home.folder.getChildFile ("Packs") };
        const auto song = createPreset ("Preset 3", 0);
        return Benchmark::milliseconds (10, [&] { folders.locateSamples (song.createCopy()); });
    }

    Benchmark song { "plugin/song-samples", "ms", [] { return measure (Version::same); } };
    Benchmark oldSong { "plugin/old-song-samples", "ms", [] { return measure (Version::later); } };
}
