#pragma once

// Read before juce_graphics.cpp where it uses the system's libpng and libjpeg. Its handlers of their errors only work with
// JUCE's own copies of the two libraries; with the system's, a damaged picture would end the program.

// Debian's JUCE has no such copies, its release has them
#define JUCE_INCLUDE_JPEGLIB_CODE 0
#define JUCE_INCLUDE_PNGLIB_CODE 0

#include <csetjmp>
#include <cstdio>
#include <jpeglib.h>
#include <png.h>

// The PNG reader's error callback evaluates this, meaning to leave; so it does.
#undef png_jmpbuf
#define png_jmpbuf(png) (longjmp (*static_cast<jmp_buf*> (png_get_error_ptr (png)), 1), *static_cast<jmp_buf*> (nullptr))

namespace juce::jpeglibNamespace
{
    using ::boolean;

    inline thread_local jmp_buf* jpegErrorTarget = nullptr;

    /** Makes a call of libjpeg that comes back with 0 after an error. The handler that JUCE sets returns into the
        library, which mustn't be. */
    template <typename Call>
    auto callJpeg (jpeg_decompress_struct* info, Call&& call) -> decltype (call())
    {
        jmp_buf target;
        jpegErrorTarget = &target;

        info->err->error_exit = [] (jpeg_common_struct* failed)
        {
            *static_cast<bool*> (failed->client_data) = true;
            longjmp (*jpegErrorTarget, 1);
        };

        if (setjmp (target) == 0)
            return call();

        return decltype (call())();
    }
}

#define jpeg_read_header(info, requireImage)           callJpeg (info, [&] { return (jpeg_read_header) (info, requireImage); })
#define jpeg_calc_output_dimensions(info)              callJpeg (info, [&] { return (jpeg_calc_output_dimensions) (info); })
#define jpeg_start_decompress(info)                    callJpeg (info, [&] { return (jpeg_start_decompress) (info); })
#define jpeg_read_scanlines(info, lines, maxLines)     callJpeg (info, [&] { return (jpeg_read_scanlines) (info, lines, maxLines); })
#define jpeg_finish_decompress(info)                   callJpeg (info, [&] { return (jpeg_finish_decompress) (info); })
