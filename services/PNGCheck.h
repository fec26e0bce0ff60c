#pragma once

/** How large the PNG picture is; 0 when it is cut off or its parts are damaged: the framework's decoder reads on behind the
    end, and may never stop. */
juce::uint64 getNumPixelsOfSoundPNG (const juce::uint8* data, size_t size);
