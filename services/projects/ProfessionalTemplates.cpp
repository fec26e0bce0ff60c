/*
 * Writes a starter project into the templates directory if it has no Default.vntrl; an existing
 * file stays as it is.
 */
#include "services/projects/ProfessionalTemplates.h"

#include "services/FileUtil.h"
#include "services/projects/NewProjects.h"
#include "services/projects/ProjectSaving.h"

void ensureProfessionalTemplates()
{
    if (const auto file = FileUtil::getProjectTemplatesDirectory().getChildFile ("Default.vntrl"); ! file.existsAsFile())
        saveProjectFile (createGreenDefaultAppState(), file);
}
