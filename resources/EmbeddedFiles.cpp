#include "resources/EmbeddedFiles.h"

bool writeIfMissing (const juce::File& file, const char* (*getNamedResource) (const char*, int&), const char* resourceName)
{
    if (file.existsAsFile())
        return true;

    int size = 0;
    const auto* data = getNamedResource (resourceName, size);
    return data != nullptr && file.getParentDirectory().createDirectory().wasOk() && file.replaceWithData (data, (size_t) size);
}
