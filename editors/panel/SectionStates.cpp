#include "editors/panel/SectionStates.h"

#include "services/FileReplacement.h"
#include "services/FileUtil.h"
#include "services/TextDecoding.h"

SectionStates::SectionStates (const juce::String& folderName, OtherValues otherValues) : file (getStateFile (folderName))
{
    for (const auto& line : juce::StringArray::fromLines (loadText (file)))
    {
        const auto title = line.upToFirstOccurrenceOf ("=", false, false).trim();
        const auto value = line.fromFirstOccurrenceOf ("=", false, false).trim();

        if (line.containsChar ('=') && title.isNotEmpty())
            states[title] = otherValues == OtherValues::open ? value != "0" : value == "1";
    }
}

juce::File SectionStates::getStateFile (const juce::String& folderName)
{
    return FileUtil::getSettingsFolder().getChildFile (folderName).getChildFile ("section_state.txt");
}

bool SectionStates::isOpen (const juce::String& title, bool whenUnknown) const
{
    const auto found = states.find (title);
    return found != states.end() ? found->second : whenUnknown;
}

void SectionStates::save() const
{
    if (file == juce::File())
        return;

    juce::String text;

    for (const auto& [title, open] : states)
        text << title << (open ? "=1" : "=0") << "\r\n";

    file.getParentDirectory().createDirectory();
    replaceFile (file, [&text] (juce::OutputStream& stream) { return stream.write (text.toRawUTF8(), text.getNumBytesAsUTF8()); });
}
