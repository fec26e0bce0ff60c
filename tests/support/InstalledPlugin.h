#pragma once

/** A plug-in as a host gets it: found by its name where plug-ins are installed. */
struct InstalledPlugin
{
    explicit InstalledPlugin (const juce::String& name)
    {
        juce::VST3PluginFormat format;
        juce::OwnedArray<juce::PluginDescription> found;

        for (const auto& path : format.searchPathsForPlugins (format.getDefaultLocationsToSearch(), true, false))
            if (juce::File (path).isAChildOf (juce::File::getSpecialLocation (juce::File::userHomeDirectory))) // not the machine's own
                format.findAllTypesForFile (found, path);

        for (const auto* candidate : found)
        {
            names.add (candidate->name);

            if (candidate->name == name)
                description = *candidate;
        }

        if (description.name.isNotEmpty())
            plugin = format.createInstanceFromDescription (description, sampleRate, blockSize, error);

        if (plugin != nullptr)
            plugin->prepareToPlay (sampleRate, blockSize);
    }

    struct Levels { float tone, tail; };

    /** How loud a high tone comes out, and what is left a little after it has stopped halfway. */
    Levels play (double seconds)
    {
        juce::AudioBuffer<float> sound;
        sound.setSize (2, juce::roundToInt (seconds * sampleRate / blockSize) * blockSize);
        const auto half = sound.getNumSamples() / 2, quarter = half / 2;
        sound.clear();

        for (int i = 0; i < half; ++i)
            for (int channel = 0; channel < 2; ++channel)
                sound.setSample (channel, i, 0.1f * (float) std::sin (juce::MathConstants<double>::twoPi * 8000.0 * i / sampleRate));

        for (int start = 0; start < sound.getNumSamples(); start += blockSize)
        {
            juce::AudioBuffer<float> block (sound.getArrayOfWritePointers(), 2, start, blockSize);
            juce::MidiBuffer midi;
            plugin->processBlock (block, midi);
        }

        return { sound.getRMSLevel (0, quarter, quarter), sound.getRMSLevel (0, half + quarter / 4, quarter) };
    }

    static constexpr double sampleRate = 48000.0;
    static constexpr int blockSize = 512;

    juce::StringArray names; // of everything installed
    juce::PluginDescription description;
    juce::String error;
    std::unique_ptr<juce::AudioPluginInstance> plugin;
};
