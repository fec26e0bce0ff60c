#pragma once

#include "tests/support/Messages.h"

/** Counts how often a plug-in tells its host that the session has changed and wants saving. */
class SessionWatch final : private juce::AudioProcessorListener
{
public:
    explicit SessionWatch (juce::AudioProcessor& watched) : plugin (watched)    { plugin.addListener (this); }
    ~SessionWatch() override                                                   { plugin.removeListener (this); }

    /** Since the last call. */
    int countChanges()
    {
        runMessages (20);
        return std::exchange (numChanges, 0);
    }

private:
    void audioProcessorParameterChanged (juce::AudioProcessor*, int, float) override                {}

    void audioProcessorChanged (juce::AudioProcessor*, const ChangeDetails& details) override
    {
        numChanges += details.nonParameterStateChanged;
    }

    juce::AudioProcessor& plugin;
    int numChanges = 0;
};
