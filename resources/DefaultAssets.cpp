#include "resources/DefaultAssets.h"
#include "resources/EmbeddedFiles.h"
#include "services/FileUtil.h"

#include <ControlImagesData.h>

bool installDefaultAssets()
{
    const auto assets = FileUtil::getAssetsFile();
    auto allThere = true;

    // Projects hold paths into the assets folder itself, while most controls look in "Images".
    for (const auto* folderName : { "", "Images", "Backgrounds" })
    {
        const auto folder = assets.getChildFile (folderName);

        for (int i = 0; i < ControlImagesData::namedResourceListSize; ++i)
        {
            const juce::String fileName (ControlImagesData::originalFilenames[i]);

            if (folder.getFileName() != "Backgrounds" || fileName == "default_bg.png")
                allThere &= writeIfMissing (folder.getChildFile (fileName), ControlImagesData::getNamedResource,
                                            ControlImagesData::namedResourceList[i]);
        }
    }

    return allThere;
}
