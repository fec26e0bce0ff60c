#include "library/expansions/PackPaths.h"

#include "model/interface/ControlKinds.h"
#include "model/IDs.h"
#include "services/FileUtil.h"

const std::vector<juce::Identifier>& getFilePathProperties()
{
    static const auto properties = []
    {
        std::vector<juce::Identifier> all;

        for (const auto& picture : getAllImageProperties())
            all.push_back (picture.path);

        all.push_back (IDs::sampleFilePath);
        return all;
    }();

    return properties;
}

void pointFilesTo (const juce::File& folder, juce::ValueTree node, PackPaths which)
{
    for (const auto& property : getFilePathProperties())
    {
        const auto path = node[property].toString();

        if (path.isEmpty() || (which == PackPaths::replaceMissing && FileUtil::getFile (path).existsAsFile()))
            continue;

        if (const auto file = FileUtil::findInFolder (folder, path); file != juce::File())
            node.setProperty (property, file.getFullPathName(), nullptr);
        else if (which == PackPaths::replaceOrEmpty)
            node.setProperty (property, juce::String(), nullptr);
    }

    for (const auto& child : node)
        pointFilesTo (folder, child, which);
}
