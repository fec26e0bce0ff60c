#pragma once

/** After a file or folder was renamed: points the project's samples that lay there to the new place, in one undo step. */
void relinkRenamedSamples (const juce::ValueTree& project, const juce::File& oldName, const juce::File& newName);
