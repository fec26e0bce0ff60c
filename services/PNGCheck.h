#pragma once

/** The PNG file with only those parts that make the picture. Empty when it is cut off or its parts are damaged: the
    framework's decoder reads on behind the end, and may never stop. Notes and colour profiles, which nobody looks at,
    can unpack to a thousand times their size. */
juce::MemoryBlock getSoundPNG (const juce::uint8* data, size_t size);
