#pragma once

#include "export/bundle/BundleIdentity.h"
#include "export/bundle/BundleResources.h"
#include "model/IDs.h"
#include "services/FileCopy.h"
#include "tests/support/ScopedHome.h"

#include <unistd.h>

/** A copy of the built plug-in, exported as a plug-in of its own and loaded the way that hosts do it. */
class TestBundle
{
public:
    /** The file's name doesn't come from the plug-in's. */
    TestBundle (const juce::File& parent, const juce::String& fileName, const ExportContext& context)
        : folder (parent.getChildFile (fileName + ".vst3"))
    {
        const juce::String name (context.pluginType == PluginType::effect ? "VantrelExportFX" : "VantrelExport");
        const auto built = juce::File::getSpecialLocation (juce::File::currentExecutableFile).getSiblingFile (name + ".vst3");
        const auto platform = ExportPlatform::getCurrent();
        RMemoryLog log;
        ExportSummary summary;
        juce::String error;

        // hard links would save 40 MB a copy, but the system takes two links to one file for one module
        isWritten = copyBundle (built, folder)
                 && makeBundleTheProjects ({ context, platform, log, summary, [] { return false; } }, folder, error);
    }

    juce::File getResource (const juce::String& name) const    { return folder.getChildFile ("Contents/Resources").getChildFile (name); }

    juce::PluginDescription describe() const
    {
        juce::VST3PluginFormat format;
        juce::OwnedArray<juce::PluginDescription> found;
        format.findAllTypesForFile (found, folder.getFullPathName());
        return found.size() == 1 ? *found[0] : juce::PluginDescription();
    }

    /** Null when a host can't load it. */
    std::unique_ptr<juce::AudioPluginInstance> load (double sampleRate = 48000.0, int blockSize = 512) const
    {
        juce::AudioPluginFormatManager manager;
        manager.addFormat (new juce::VST3PluginFormat());
        juce::String error;
        auto instance = manager.createPluginInstance (describe(), sampleRate, blockSize, error);

        if (instance != nullptr)
            instance->prepareToPlay (sampleRate, blockSize);

        return instance;
    }

    /** The peak of what comes out when a steady 0.25 goes in, past the silent start. */
    static float measureLevel (juce::AudioPluginInstance& plugin)
    {
        const auto blockSize = plugin.getBlockSize();
        juce::AudioBuffer<float> block (2, blockSize);
        juce::MidiBuffer midi;

        for (int done = 0; done < 0.3 * plugin.getSampleRate(); done += blockSize)
        {
            for (int channel = 0; channel < 2; ++channel)
                juce::FloatVectorOperations::fill (block.getWritePointer (channel), 0.25f, blockSize);

            plugin.processBlock (block, midi);
        }

        return block.getMagnitude (0, blockSize);
    }

    const juce::File folder;
    bool isWritten = false;
};

/** An effect project with one preset. */
inline ExportContext createContext (const juce::String& name, const juce::String& company,
                                    std::initializer_list<juce::NamedValueSet::NamedValue> presetSettings = {})
{
    juce::ValueTree preset { IDs::PRESET };

    for (const auto& setting : presetSettings)
        preset.setProperty (setting.name, setting.value, nullptr);

    ExportContext context;
    context.pluginName = name;
    context.companyName = company;
    context.pluginType = PluginType::effect;
    context.projectState = { IDs::VANTREL_STATE, {}, { { IDs::GUI, { { IDs::guiW, 640 }, { IDs::guiH, 360 } } },
                                                       { IDs::INSTRUMENT, {}, { preset } } } };
    return context;
}
