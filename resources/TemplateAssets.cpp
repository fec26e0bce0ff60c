#include "resources/TemplateAssets.h"
#include "resources/EmbeddedFiles.h"
#include "services/FileUtil.h"

#include <GuiAssetsData.h>
#include <TemplateImagesData.h>
#include <TemplateThumbnailsData.h>

juce::File getProfessionalTemplateAssetsDirectory()
{
    const auto folder = FileUtil::getAssetsFile().getChildFile ("ProfessionalTemplates");
    folder.createDirectory();
    return folder;
}

void installTemplateAssets()
{
    const auto folder = getProfessionalTemplateAssetsDirectory();

    for (int i = 0; i < TemplateImagesData::namedResourceListSize; ++i)
        writeIfMissing (folder.getChildFile (TemplateImagesData::originalFilenames[i]),
                        TemplateImagesData::getNamedResource, TemplateImagesData::namedResourceList[i]);

    writeIfMissing (folder.getChildFile ("vantrel_eq_showcase_bg.png"), GuiAssetsData::getNamedResource, "vantrel_eq_showcase_bg_png");
}

void installTemplateThumbnail (const juce::String& style, const juce::File& file)
{
    writeIfMissing (file, TemplateThumbnailsData::getNamedResource, ("thumbnail_" + style + "_png").toRawUTF8());
}
