#pragma once

#include "library/templates/ProfessionalTemplates.h"
#include "services/FileUtil.h"
#include "services/TreeFiles.h"

inline juce::File getTemplateFile (const juce::String& name)
{
    return FileUtil::getProjectTemplatesDirectory().getChildFile (name + ".vntrl");
}

/** One of the projects that come with the application, as its file holds it. */
inline juce::ValueTree loadTemplate (const juce::String& name)
{
    ensureProfessionalTemplates();
    return loadValueTree (getTemplateFile (name));
}
