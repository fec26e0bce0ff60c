#include "app/project/MissingFiles.h"

MissingFiles::MissingFiles (juce::ValueTree liveProject, VantrelAppParameters& appParameters)
    : live (std::move (liveProject)), parameters (appParameters)
{
}

void MissingFiles::check() {}
