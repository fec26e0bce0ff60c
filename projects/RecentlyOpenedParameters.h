#pragma once

/** An entry of the list of recent projects. */
class RecentlyOpenedParameters
{
public:
    explicit RecentlyOpenedParameters (juce::ValueTree entry) : state (std::move (entry)) {}

    juce::String getProjectName() const;
    juce::String getFilePath() const;

    /** The entry for a project opened now. */
    static juce::ValueTree createTreeFor (const juce::File& project);

private:
    juce::ValueTree state;
};
