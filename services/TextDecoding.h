#pragma once

/** The text in bytes that may come from anywhere: UTF-8, UTF-16 with its mark, or Windows-1252. Always well-formed. The
    framework's own decoding lets broken UTF-8 through, on which its strings read past their end or recurse for ever. */
juce::String decodeText (const void* data, size_t size);

/** Empty when the file can't be read. */
juce::String loadText (const juce::File&);
