#pragma once

/** False for an Ogg file whose code books can't be set up. The framework's decoder notes that, forgets it at the next seek,
    and divides by zero. Leaves the stream anywhere. */
bool hasSoundCodeBooks (juce::InputStream&);
