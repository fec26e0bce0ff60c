#include "resources/EmbeddedFiles.h"

#include "services/FileReplacement.h"

bool writeIfMissing (const juce::File& file, const char* (*getNamedResource) (const char*, int&), const char* resourceName)
{
    if (file.existsAsFile())
        return true;

    int size = 0;
    const auto* data = getNamedResource (resourceName, size);
    return data != nullptr && file.getParentDirectory().createDirectory().wasOk()
           && replaceFile (file, [&] (auto& stream) { return stream.write (data, (size_t) size); });
}
