# vantrel_embed_files (target namespace header file...)
# Adds the files' bytes to the target, and a header "<header>.h" with, in the namespace, for each file NAME.EXT:
#   extern const char* const NAME_EXT;  extern const int NAME_EXTSize
# and getNamedResource, getNamedResourceOriginalFilename and the lists they read. In the names dots and blanks
# become "_"; other characters that C names can't hold are left out.
# The files may be made by the build itself.
function (vantrel_embed_files target namespace header)
    set (folder "${CMAKE_CURRENT_BINARY_DIR}/embedded/${target}")
    set (declarations "")
    set (bodies "")
    set (lookups "")
    set (names "")
    set (originals "")
    set (count 0)

    set (files "")

    foreach (file IN LISTS ARGN)
        cmake_path (ABSOLUTE_PATH file)
        list (APPEND files "${file}")
        get_filename_component (original "${file}" NAME)
        string (REGEX REPLACE "[. ]" "_" name "${original}")
        string (REGEX REPLACE "[^A-Za-z0-9_]" "" name "${name}")
        set (symbol "${namespace}_${name}")
        string (APPEND declarations "    extern const char* const ${name};\n    extern const int ${name}Size;\n")
        string (APPEND bodies
            "#if __has_include (\"${file}\")\n#endif\n" # tells a compiler cache, which doesn't see .incbin, that the file counts
            "EMBED (${symbol}, \"${file}\")\n"
            "namespace ${namespace}\n{\n    const char* const ${name} = ${symbol}_begin;\n    const int ${name}Size = (int) (${symbol}_end - ${symbol}_begin);\n}\n")
        string (APPEND lookups "        if (std::strcmp (wanted, \"${name}\") == 0) { size = ${name}Size; return ${name}; }\n")
        string (APPEND names "\"${name}\", ")
        string (APPEND originals "\"${original}\", ")
        math (EXPR count "${count} + 1")
    endforeach()

    file (CONFIGURE OUTPUT "${folder}/${header}.h" @ONLY CONTENT
"#pragma once

namespace @namespace@
{
@declarations@
    /** The bytes of the file whose C name (\"knob_png\") is given; null and size 0 when there is none. */
    const char* getNamedResource (const char* name, int& size);

    /** The file's own name (\"knob.png\"), or null. */
    const char* getNamedResourceOriginalFilename (const char* name);

    constexpr int namedResourceListSize = @count@;
    extern const char* const namedResourceList[];
    extern const char* const originalFilenames[];
}
")
    file (CONFIGURE OUTPUT "${folder}/${header}.cpp" @ONLY CONTENT
"#include \"@header@.h\"
#include <cstring>

#if defined (__APPLE__)
 #define EMBED_SECTION \".const_data\"
 #define EMBED_NAME(text) \"_\" text
 #define EMBED_END \".text\"
#else
 #define EMBED_SECTION \".section .rodata\"
 #define EMBED_NAME(text) text
 #define EMBED_END \".previous\"
#endif

#define EMBED(symbol, file) \\
    __asm__ (EMBED_SECTION \"\\n.balign 16\\n\" \\
             \".globl \" EMBED_NAME (#symbol \"_begin\") \"\\n\" EMBED_NAME (#symbol \"_begin\") \":\\n.incbin \\\"\" file \"\\\"\\n\" \\
             \".globl \" EMBED_NAME (#symbol \"_end\") \"\\n\" EMBED_NAME (#symbol \"_end\") \":\\n.byte 0\\n\" EMBED_END \"\\n\"); \\
    extern \"C\" __attribute__ ((visibility (\"hidden\"))) const char symbol##_begin[], symbol##_end[];

@bodies@
namespace @namespace@
{
    const char* getNamedResource (const char* wanted, int& size)
    {
        size = 0;

        if (wanted == nullptr)
            return nullptr;

@lookups@        return nullptr;
    }

    const char* getNamedResourceOriginalFilename (const char* wanted)
    {
        for (int i = 0; wanted != nullptr && i < namedResourceListSize; ++i)
            if (std::strcmp (namedResourceList[i], wanted) == 0)
                return originalFilenames[i];

        return nullptr;
    }

    const char* const namedResourceList[] = { @names@nullptr };
    const char* const originalFilenames[] = { @originals@nullptr };
}
")
    set_source_files_properties ("${folder}/${header}.cpp" PROPERTIES
        SKIP_PRECOMPILE_HEADERS ON
        OBJECT_DEPENDS "${files}")
    set_property (SOURCE "${folder}/${header}.cpp" APPEND PROPERTY COMPILE_OPTIONS "-Wno-unused")
    target_sources (${target} PRIVATE "${folder}/${header}.cpp")
    target_include_directories (${target} PUBLIC "${folder}")
endfunction()
