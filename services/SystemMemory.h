#pragma once

/** The bytes that this process can still take: what the system has left, within the limits set for the process and for
    its container. Any thread. */
juce::int64 getAvailableMemory (const juce::String& systemRoot = {});

/** Gives memory that was freed back to the system, which the C library else keeps for this process. Takes up to a second,
    in which other threads may have to wait for memory. */
void returnFreedMemory();
