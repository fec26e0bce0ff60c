#pragma once

/** The CRC-32 of zip archives, over data that comes in pieces: begin with 0. */
juce::uint32 continueChecksum (juce::uint32 checksum, const juce::uint8* bytes, int numBytes);
