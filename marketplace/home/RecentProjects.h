#pragma once

/** A project as the Home page lists it. */
struct ProjectInfo
{
    juce::String name, filePath, description, type;
    juce::Time lastOpened;
};

/** The 24 newest of the projects that were open before or lie in the usual folders. Reads files; any thread. */
std::vector<ProjectInfo> loadRecentProjects (const std::function<bool()>& shouldStop);
