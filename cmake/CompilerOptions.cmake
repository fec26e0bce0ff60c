# What every target of ours is compiled and linked with.

set (VANTREL_SANITIZER "" CACHE STRING "address (with undefined behaviour), thread or fuzzer; empty for none")

add_library (compiler_options INTERFACE)
target_include_directories (compiler_options INTERFACE "${CMAKE_SOURCE_DIR}")
target_compile_definitions (compiler_options INTERFACE VANTREL_VERSION="${PROJECT_VERSION}")

if (MSVC)
    target_compile_options (compiler_options INTERFACE /W4 /utf-8)
else()
    # Debug is what the tests run: optimised enough for audio, with line numbers only.
    set (CMAKE_CXX_FLAGS_DEBUG "-O1 -g1")
    set (CMAKE_C_FLAGS_DEBUG "-O1 -g1")
    set (CMAKE_CXX_FLAGS_RELEASE "-O3 -DNDEBUG")
    set (CMAKE_CXX_COMPILE_OPTIONS_PIE "-fPIC") # programs share the libraries' precompiled header

    target_compile_options (compiler_options INTERFACE
        -Wall -Wextra -Wshadow -Wconversion -Wno-sign-conversion -Wno-float-conversion -Woverloaded-virtual -Wno-unused-parameter
        -fno-math-errno -fno-trapping-math) # results stay the same to the last bit at every block size

    if (CMAKE_CXX_COMPILER_ID MATCHES "Clang")
        # What g++ means by the same words.
        target_compile_options (compiler_options INTERFACE -Wno-implicit-int-float-conversion -ffp-contract=off)
    else()
        # Else g++ spends a third of its time on collecting the garbage of the precompiled header.
        target_compile_options (compiler_options INTERFACE --param=ggc-min-heapsize=1500000)
    endif()
endif()

if (VANTREL_SANITIZER STREQUAL "address")
    # Our own code only: the framework would take half an hour more to build.
    set (sanitizers -fsanitize=address,undefined -fno-sanitize=vptr -fno-omit-frame-pointer)
    target_compile_options (compiler_options INTERFACE ${sanitizers})
elseif (VANTREL_SANITIZER STREQUAL "thread")
    # The framework too: else its locks and atomics are not seen.
    set (sanitizers -fsanitize=thread -fno-omit-frame-pointer)
    add_compile_options (${sanitizers})
elseif (VANTREL_SANITIZER STREQUAL "fuzzer")
    # The framework too: its parsers and decoders are what is tried. Its assertions would object to every file.
    set (sanitizers -fsanitize=address,fuzzer-no-link -fno-omit-frame-pointer)
    add_compile_options ("$<$<COMPILE_LANGUAGE:CXX>:${sanitizers}>") # the C compiler may be another
    add_compile_definitions (JUCE_DISABLE_ASSERTIONS=1)
endif()

add_link_options (${sanitizers})

if (sanitizers)
    target_compile_definitions (compiler_options INTERFACE VANTREL_SANITIZED=1)
endif()

find_program (MOLD mold)
if (MOLD AND CMAKE_SYSTEM_NAME STREQUAL "Linux" AND NOT sanitizers)
    add_link_options (-fuse-ld=mold)
endif()
