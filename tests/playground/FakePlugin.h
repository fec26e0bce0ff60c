#pragma once

/** Stands in for somebody's plug-in: passes its input on, unless it is told to do something else. */
struct FakePlugin final : juce::AudioPluginInstance
{
    FakePlugin (int numInputs, int numOutputs) : AudioPluginInstance (getBuses (numInputs, numOutputs)) {}

    static BusesProperties getBuses (int numInputs, int numOutputs)
    {
        const auto buses = BusesProperties().withOutput ("Out", juce::AudioChannelSet::canonicalChannelSet (numOutputs));
        return numInputs > 0 ? buses.withInput ("In", juce::AudioChannelSet::canonicalChannelSet (numInputs)) : buses;
    }

    void processBlock (juce::AudioBuffer<float>& buffer, juce::MidiBuffer& midi) override
    {
        jassert (buffer.getNumSamples() <= getBlockSize());

        if (onBlock != nullptr)
            onBlock (buffer, midi);
    }

    using AudioPluginInstance::processBlock;

    const juce::String getName() const override                              { return "Fake"; }
    void fillInPluginDescription (juce::PluginDescription&) const override   {}
    void prepareToPlay (double, int) override                                {}
    void releaseResources() override                                         {}
    double getTailLengthSeconds() const override                             { return 0.0; }
    bool acceptsMidi() const override                                        { return true; }
    bool producesMidi() const override                                       { return false; }
    bool hasEditor() const override                                          { return false; }
    juce::AudioProcessorEditor* createEditor() override                      { return nullptr; }
    int getNumPrograms() override                                            { return 1; }
    int getCurrentProgram() override                                         { return 0; }
    void setCurrentProgram (int) override                                    {}
    const juce::String getProgramName (int) override                         { return {}; }
    void changeProgramName (int, const juce::String&) override               {}
    void getStateInformation (juce::MemoryBlock&) override                   {}
    void setStateInformation (const void*, int) override                     {}

    std::function<void (juce::AudioBuffer<float>&, juce::MidiBuffer&)> onBlock;
};
