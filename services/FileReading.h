#pragma once

/** Projects come from strangers and may name any file. For the system a device is one too: some never end, and others never
    answer. These read nothing but regular files, and no more than their size. Any thread. */

/** Whether there is anything to read. */
bool hasContent (const juce::File&);

/** Null for what is no regular file or can't be read. */
std::unique_ptr<juce::InputStream> openFile (const juce::File&);

/** Empty when there is nothing to read, or more than 2 GB. */
juce::MemoryBlock loadFile (const juce::File&);
