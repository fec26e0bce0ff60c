#include "export/compile/CMakeScript.h"

#include "export/ProductNames.h"

namespace
{
    constexpr auto script = R"cmake(cmake_minimum_required(VERSION 3.16)

project(@name@ VERSION 1.0.0 LANGUAGES C CXX)

# The framework compiles a helper of its own while this is configured.
set(ENV{CMAKE_BUILD_PARALLEL_LEVEL} @numCpus@)
set(VANTREL_JUCE_INPUT_DIR "@framework@")
include("@quotedParent@/CMake/ApplyVantrelJucePatches.cmake")
add_subdirectory("${VANTREL_JUCE_SOURCE_DIR}" JUCE)
add_subdirectory("@module@" VantrelModule)

set(PLUGIN_SOURCES
    Source/PluginProcessor.cpp
    Source/PluginProcessor.h
    Source/PluginEditor.cpp
    Source/PluginEditor.h
    Source/GUIRenderer.cpp
    Source/GUIRenderer.h
    Source/PluginData.h
    Source/ExportPresetBrowser.cpp
    Source/ExportPresetBrowser.h
    Source/PluginExpansionBrowser.cpp
    Source/PluginExpansionBrowser.h
)

juce_add_plugin(@name@
    PRODUCT_NAME "@name@"
    COMPANY_NAME "@company@"
    BUNDLE_ID "@identifier@"
    IS_SYNTH @isSynth@
    NEEDS_MIDI_INPUT @isSynth@
    NEEDS_MIDI_OUTPUT FALSE
    IS_MIDI_EFFECT FALSE
    EDITOR_WANTS_KEYBOARD_FOCUS TRUE
    COPY_PLUGIN_AFTER_BUILD FALSE
    PLUGIN_MANUFACTURER_CODE @manufacturerCode@
    PLUGIN_CODE @pluginCode@
    FORMATS @formats@
    VST3_AUTO_MANIFEST TRUE
    VST3_CATEGORIES @categories@
)

juce_generate_juce_header(@name@)

target_sources(@name@
    PRIVATE
        ${PLUGIN_SOURCES}
)

target_include_directories(@name@
    PRIVATE
        ${CMAKE_CURRENT_SOURCE_DIR}/Source
        @parent@
        @parent@/VantrelModule
        @parent@/VantrelModule/Parameters
        @parent@/VantrelModule/GUI
)

target_compile_definitions(@name@ PUBLIC
    JUCE_WEB_BROWSER=0
    JUCE_USE_CURL=0
    JUCE_VST3_CAN_REPLACE_VST2=0
    JUCE_DISPLAY_SPLASH_SCREEN=0
    JUCE_PLUGINHOST_VST3=1
    JUCE_PLUGINHOST_AU=@hostsAudioUnits@
    IS_VANTREL_PLUGIN=1
    VANTREL_DYNAMIC_VST3_IDENTITY=1
    VANTREL_PLUGIN_NAME="@nameLiteral@"
    VANTREL_COMPANY_NAME="@companyLiteral@"
)

target_link_libraries(@name@
    PRIVATE
        juce::juce_audio_utils
        juce::juce_audio_processors
        juce::juce_audio_formats
        juce::juce_dsp
        juce::juce_javascript
        VantrelModule
    PUBLIC
        juce::juce_recommended_config_flags
        $<$<NOT:$<CXX_COMPILER_ID:GNU>>:juce::juce_recommended_lto_flags>
        juce::juce_recommended_warning_flags
)

file(GLOB_RECURSE RESOURCE_FILES "${CMAKE_CURRENT_SOURCE_DIR}/Resources/*")
if(RESOURCE_FILES)
    juce_add_binary_data(@name@Data
        HEADER_NAME "BinaryData.h"
        NAMESPACE "BinaryData"
        SOURCES ${RESOURCE_FILES}
    )
    target_link_libraries(@name@ PRIVATE @name@Data)
endif()

if (CMAKE_CXX_COMPILER_ID STREQUAL "GNU") # which links on one core unless it is told
    target_compile_options(@name@ PUBLIC $<$<CONFIG:Release>:-flto=auto>)
    target_link_options(@name@ PUBLIC $<$<CONFIG:Release>:-flto=auto>)
endif()

if (MSVC)
    target_compile_options(@name@ PRIVATE /W4 /FS)
else()
    target_compile_options(@name@ PRIVATE -Wall -Wextra -Wno-unused-parameter)
endif()
)cmake";

    bool isPlain (juce::juce_wchar character)
    {
        return character == '_' || (character < 128 && juce::CharacterFunctions::isLetterOrDigit (character));
    }

    juce::String toPlain (const juce::String& text)
    {
        juce::String result;

        for (const auto character : text.trim())
            result += isPlain (character) ? character : (juce::juce_wchar) '_';

        return result;
    }

    /** As one argument, with or without quotes around it. */
    juce::String escapePath (const juce::File& folder, bool isQuoted)
    {
        const juce::String special (isQuoted ? "\"$;" : "\"$; \t()#");
        juce::String result;

        for (const auto character : folder.getFullPathName().replaceCharacter ('\\', '/'))
            result << (special.containsChar (character) ? "\\" : "") << juce::String::charToString (character);

        return result;
    }

    /** For the compiler. Numbers are the one form that CMake, make and the shell all leave alone on the way there. */
    juce::String toStringLiteral (const juce::String& text)
    {
        juce::String result;

        for (const juce::uint8 byte : text.toStdString())
            result << (isPlain (byte) ? juce::String::charToString (byte) : juce::String::formatted ("\\\\%03o", byte));

        return result;
    }

    juce::String toCode (const juce::String& code, const char* otherwise)
    {
        return code.length() >= 4 ? toPlain (code.substring (0, 4)).paddedRight ('_', 4) : otherwise;
    }
}

juce::String getCMakeTargetName (const juce::String& pluginName)
{
    static const auto taken = juce::StringArray::fromTokens (
        "all all_build clean depend edit_cache false help ignore install n no notfound off package preinstall "
        "rebuild_cache test vantrelmodule zero_check", false);
    const auto name = toPlain (pluginName).substring (0, 48);

    // A word in capitals may be one of CMake's keywords.
    const auto isUsable = ! taken.contains (name, true) && ! name.startsWithIgnoreCase ("juce")
                       && name != name.toUpperCase();
    return isUsable ? name : "Plugin_" + name;
}

juce::String createCMakeScript (const CompileExporter::ExportConfig& config, const CompileSources& sources,
                                const ExportPlatform& platform)
{
    juce::StringArray categories;

    for (const auto& category : juce::StringArray::fromTokens (config.vst3Category, "| ", {}))
        categories.add (toPlain (category));

    const std::map<juce::String, juce::String> values
    {
        { "name",             getCMakeTargetName (config.pluginName) },
        { "company",          getCMakeTargetName (config.companyName) }, // the framework hands it on unescaped
        { "identifier",       createProductIdentifier (config.pluginName, config.companyName) },
        { "nameLiteral",      toStringLiteral (config.pluginName) },
        { "companyLiteral",   toStringLiteral (config.companyName) },
        { "numCpus",          juce::String (juce::SystemStats::getNumCpus()) },
        { "framework",        escapePath (sources.framework, true) },
        { "module",           escapePath (sources.module, true) },
        { "quotedParent",     escapePath (sources.module.getParentDirectory(), true) },
        { "parent",           escapePath (sources.module.getParentDirectory(), false) },
        { "isSynth",          config.isSynth ? "TRUE" : "FALSE" },
        { "manufacturerCode", toCode (config.manufacturerCode, "Feld") },
        { "pluginCode",       toCode (config.pluginCode, "Vntl") },
        { "formats",          platform.isMac ? "VST3 AU" : "VST3" },
        { "categories",       categories.joinIntoString (" ") },
        { "hostsAudioUnits",  platform.isMac ? "1" : "0" }
    };

    auto pieces = juce::StringArray::fromTokens (script, "@", {});

    for (int i = 1; i < pieces.size(); i += 2)
        pieces.set (i, values.at (pieces[i]));

    return pieces.joinIntoString ({});
}
