#include "model/AuthorTraces.h"

#include "model/IDs.h"
#include "services/FileUtil.h"

void removeTracesOfAuthor (juce::ValueTree node)
{
    for (const auto& property : { IDs::hasBeenCopied, IDs::sampleIsEncrypted, IDs::sampleEncryptionKey, IDs::presetSourceFile,
                                  IDs::imageTime })
        node.removeProperty (property, nullptr);

    for (int i = 0; i < node.getNumProperties(); ++i)
        if (const auto property = node.getPropertyName (i); property.toString().endsWith ("Path"))
            node.setProperty (property, FileUtil::getFileName (node[property].toString()), nullptr);

    for (const auto& child : node)
        removeTracesOfAuthor (child);
}
