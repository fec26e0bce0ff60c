#pragma once

/** The files that may become samples, for a file chooser. */
inline constexpr auto supportedAudioPatterns = "*.wav;*.mp3;*.flac;*.ogg;*.aiff;*.aif";

/** By the name alone. */
inline bool isSupportedAudioFile (const juce::File& file)
{
    return file.hasFileExtension (juce::String (supportedAudioPatterns).removeCharacters ("*"));
}
