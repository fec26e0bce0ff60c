#pragma once

/** The file's bytes as 16 hexadecimal digits: XXH64 with the seed 0. They stand in names that customers' songs keep, so this
    can never change. Empty when the file can't be read to its end, or shouldStop said so. Any thread. */
juce::String getFingerprint (const juce::File&, const std::function<bool()>& shouldStop = {});
