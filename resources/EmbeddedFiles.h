#pragma once

/** Writes one of the files that the program carries, unless there is such a file already. False when it can't be written. */
bool writeIfMissing (const juce::File& file, const char* (*getNamedResource) (const char*, int&), const char* resourceName);
