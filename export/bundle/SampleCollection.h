#pragma once

#include "model/instrument/SampleParameters.h"

/** Copies the samples into "<instrument>Samples" in the destination, as "kick_cpy.wav" or, encrypted, "kick_enc.renc", and
    notes it in them. One that can't be copied stays as it is, and the next follows. Message thread. */
void copySamplesForExportedPlugin (const std::vector<SampleParameters*>&, const juce::ValueTree& project,
                                   const juce::File& destination, bool encrypt, const juce::String& key);

/** The same into a folder of its own, which the next call empties; returns the copies. */
std::vector<juce::File> getSamplesForExportArchive (const std::vector<SampleParameters*>&, bool encrypt,
                                                    const juce::String& key);

/** Saves the project as a plug-in starts with it: at its first preset, and not public. */
bool saveVantrelProjectForExportedPlugin (const juce::ValueTree& project, const juce::File&);
