#pragma once

/** What the sample editor leaves in the files that it writes: from which recording they come. Files are renamed and moved, and
    originals are thrown away, but the mark stays, and customers' old songs find their recordings by it. So its form can't change:

        edited from 0123456789abcdef, sound fedcba9876543210

    It stands in a WAV file's comment, where other programs show and keep it. The first fingerprint is that of the file that was
    edited first, the second that of the sound data, as a program may copy a comment from one recording to another. */
namespace EditMark
{
    /** Ends a WAV file that is complete but for this. */
    bool write (juce::OutputStream& wavFile, const juce::String& original, const juce::String& sound);

    /** The original's fingerprint. Empty when the file says nothing of it, or what it says was said of another sound. */
    juce::String readOriginal (juce::InputStream& file, const std::function<bool()>& shouldStop = {});
}
