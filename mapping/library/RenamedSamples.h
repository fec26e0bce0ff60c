#pragma once

/** Lets the project's samples follow the files and folders that are renamed in the library. That is no step to undo, as the files
    keep their new names; so what an undo brings back from before follows as well. Message thread. */
class RenamedSamples final : private juce::ChangeListener
{
public:
    explicit RenamedSamples (juce::ValueTree project);
    ~RenamedSamples() override;

    void add (const juce::File& oldName, const juce::File& newName);

private:
    void changeListenerCallback (juce::ChangeBroadcaster*) override    { relink(); }
    void relink();

    const juce::ValueTree project;
    std::vector<std::pair<juce::File, juce::File>> renamed; // in this order
};
