#pragma once

/** What a drag out of the sample library carries: a marker line and one path a line. */
namespace SampleDragText
{
    /** Void without files, so that no drag starts. */
    juce::var create (const juce::Array<juce::File>&);

    bool matches (const juce::var& description);

    /** None when the description is of another kind. */
    juce::StringArray getPaths (const juce::var& description);
}
