/*
 * Opens the stream with vorbisfile and tries to set up a decoder for each logical stream inside,
 * stopping at the first that fails. The three callbacks let the library read, seek and tell on a
 * JUCE stream as it would on a C file. Outside Linux the answer is a constant true and the stream
 * isn't touched.
 */
#include "services/VorbisCheck.h"

#if JUCE_LINUX

#include <vorbis/vorbisfile.h>

namespace
{
    // Keeps to fread's contract: the result counts whole items, not bytes. A read error, negative
    // in JUCE, becomes 0, which looks like the end of the data.
    size_t read (void* target, size_t size, size_t count, void* source)
    {
        if (size == 0)
            return 0;

        const auto numBytes = (int) juce::jmin (size * count, (size_t) std::numeric_limits<int>::max());
        return (size_t) juce::jmax (0, static_cast<juce::InputStream*> (source)->read (target, numBytes)) / size;
    }

    int seek (void* source, ogg_int64_t offset, int whence)
    {
        auto& stream = *static_cast<juce::InputStream*> (source);
        const auto start = whence == SEEK_CUR ? stream.getPosition() : whence == SEEK_END ? stream.getTotalLength() : 0;
        return stream.setPosition (start + offset) ? 0 : -1;
    }

    long tell (void* source)    { return (long) static_cast<juce::InputStream*> (source)->getPosition(); }
}

bool hasSoundCodeBooks (juce::InputStream& stream)
{
    OggVorbis_File file {};
    stream.setPosition (0);

    // The null callback is the one for closing, so the stream stays the caller's. When opening
    // fails the library has already cleaned up, and ov_clear isn't needed.
    if (ov_open_callbacks (&stream, &file, nullptr, 0, { read, seek, nullptr, tell }) != 0)
        return false;

    auto areSound = true;

    for (int i = 0; i < ov_streams (&file) && areSound; ++i) // several may stand one after the other
    {
        vorbis_dsp_state decoder {};
        // Setting up the synthesis is what builds the decoding tables from the code books; a
        // result other than 0 means that they are unusable.
        areSound = vorbis_synthesis_init (&decoder, ov_info (&file, i)) == 0;
        vorbis_dsp_clear (&decoder);
    }

    ov_clear (&file);
    return areSound;
}

#else

bool hasSoundCodeBooks (juce::InputStream&)    { return true; } // the framework's own copy can't be asked

#endif
