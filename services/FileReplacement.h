#pragma once

/** Writes a whole file anew. The old one is replaced only after everything is safely written; when false comes back it is
    as it was. Any thread.
*/
bool replaceFile (const juce::File& file, const std::function<bool (juce::OutputStream&)>& write);
