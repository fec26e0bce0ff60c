#include "projects/RecentlyOpenedParameters.h"

#include "model/IDs.h"

juce::String RecentlyOpenedParameters::getProjectName() const    { return state[IDs::projectName].toString(); }
juce::String RecentlyOpenedParameters::getFilePath() const       { return state[IDs::projectFilePath].toString(); }

juce::ValueTree RecentlyOpenedParameters::createTreeFor (const juce::File& project)
{
    return { IDs::RECENTLY_OPENED, { { IDs::projectName, project.getFileName() },
                                     { IDs::projectFilePath, project.getFullPathName() },
                                     { IDs::lastOpenedAt, juce::Time::getCurrentTime().toISO8601 (true) } } };
}
