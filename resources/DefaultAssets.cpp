#include "resources/DefaultAssets.h"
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
            const auto file = folder.getChildFile (fileName);

            if (file.existsAsFile() || (folder.getFileName() == "Backgrounds" && fileName != "default_bg.png"))
                continue;

            int size = 0;
            const auto* data = ControlImagesData::getNamedResource (ControlImagesData::namedResourceList[i], size);
            allThere = folder.createDirectory().wasOk() && file.replaceWithData (data, (size_t) size) && allThere;
        }
    }

    return allThere;
}
