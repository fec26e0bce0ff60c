#include "mapping/import/SampleDragText.h"

static constexpr auto marker = "VantrelSampleFiles";

juce::var SampleDragText::create (const juce::Array<juce::File>& files)
{
    juce::StringArray lines (marker);

    for (const auto& file : files)
        lines.add (file.getFullPathName());

    return files.isEmpty() ? juce::var() : juce::var (lines.joinIntoString ("\n"));
}

bool SampleDragText::matches (const juce::var& description)
{
    return description.isString() && description.toString().startsWith (marker);
}

juce::StringArray SampleDragText::getPaths (const juce::var& description)
{
    if (! matches (description))
        return {};

    auto lines = juce::StringArray::fromLines (description.toString());
    lines.remove (0);
    lines.removeEmptyStrings();
    return lines;
}
