#include "projects/ProjectAgreement.h"

#include "model/IDs.h"
#include "services/TextDecoding.h"

juce::String getProjectAgreement (const juce::ValueTree& project)
{
    juce::MemoryOutputStream bytes;

    if (! juce::Base64::convertFromBase64 (bytes, project[IDs::eula].toString()))
        return {};

    const auto* text = static_cast<const char*> (bytes.getData());
    return decodeText (text, (size_t) (std::find (text, text + bytes.getDataSize(), '\0') - text));
}

bool setProjectAgreement (juce::ValueTree project, const juce::String& text)
{
    if (text.isEmpty() || ! project.isValid())
        return false;

    // with its final zero
    project.setProperty (IDs::eula, juce::Base64::toBase64 (text.toRawUTF8(), text.getNumBytesAsUTF8() + 1), nullptr);
    return true;
}
