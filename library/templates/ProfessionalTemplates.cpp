#include "library/templates/ProfessionalTemplates.h"

#include "library/templates/NewProjects.h"
#include "services/FileUtil.h"
#include "services/TreeFiles.h"

void ensureProfessionalTemplates()
{
    if (const auto file = FileUtil::getProjectTemplatesDirectory().getChildFile ("Default.vntrl"); ! file.existsAsFile())
        saveValueTree (createGreenDefaultAppState(), file); // its pictures are on every computer with the program
}
