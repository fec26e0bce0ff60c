# The libraries of Linux that the framework calls, as the list linux_libraries. Also read when an export compiles a plug-in.
find_package (PkgConfig REQUIRED)
pkg_check_modules (SYSTEM REQUIRED IMPORTED_TARGET alsa fontconfig freetype2 libpng x11 zlib)

# Exported plug-ins run on other systems, whose codec libraries have other version numbers or aren't there: they carry
# their own. By their paths, since "-l" takes the shared ones.
set (linux_libraries "")

foreach (codec FLAC vorbisenc vorbisfile vorbis ogg jpeg)
    find_library (${codec}_STATIC lib${codec}.a REQUIRED)
    list (APPEND linux_libraries "${${codec}_STATIC}")
endforeach()

find_library (FFTW_STATIC libfftw3f.a)

if (FFTW_STATIC)
    list (APPEND linux_libraries "${FFTW_STATIC}")
endif()

list (APPEND linux_libraries PkgConfig::SYSTEM GL rt dl pthread)
