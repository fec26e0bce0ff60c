#pragma once

/** From 0 to 1, of a line of a build tool such as "[ 42%] Linking"; none when it has no digits before a percent sign. */
std::optional<float> readPercentage (const juce::String& line);

/** What the user reads while this step of compiling runs, this far into the export. */
juce::String getProgressPhrase (float progress, const juce::String& step);
