#pragma once

/** Deletes plug-ins when the framework can stand it.

    On Linux its host lends them a run loop that goes with the last of them. The same round of events may still hold one for
    that plug-in's sockets, and would hand it to the run loop that is gone. Rounds go by the numbers of the sockets: so
    here a plug-in is deleted by an event of a higher number, a moment after it was handed over. */
class PluginRemoval
{
public:
    PluginRemoval() = default;

    /** Deletes what is left: not within an event. */
    ~PluginRemoval();

    /** Message thread. Null does nothing. */
    void remove (std::unique_ptr<juce::AudioPluginInstance>);

private:
    void deleteSoon();
    void deleteIfLast();
    void closeEvent();

    std::vector<std::unique_ptr<juce::AudioPluginInstance>> plugins;
    [[maybe_unused]] int event = -1; // Linux only

    JUCE_DECLARE_NON_COPYABLE (PluginRemoval)
};
