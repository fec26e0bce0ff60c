#pragma once

/** Follows a GIF's codes without painting them. The number of pixels of its picture; 0 when it is damaged. The framework's
    reader trusts every code and would write outside its memory.
*/
juce::uint64 getNumPixelsOfSoundGIF (const juce::uint8* data, size_t size);
