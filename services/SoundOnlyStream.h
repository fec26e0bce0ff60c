#pragma once

/** A WAV or AIFF file as if it held nothing but its sound. Notes, loops and the like are left out: nobody asks for them,
    and the framework's readers reserve, read and repeat whatever they claim. Any other file passes unchanged. */
std::unique_ptr<juce::InputStream> createSoundOnlyStream (std::unique_ptr<juce::InputStream>);
