#pragma once

/** Writes the project with everything that its interface needs. False when it can't be written: the old file then stays.
    Message thread.
*/
bool saveProjectFile (juce::ValueTree project, const juce::File& file);

/** Marks every sample as the plain file that it is in the project, not the copy or encrypted one of an export. Without undo. */
void markSamplesAsPlainFiles (juce::ValueTree project);
