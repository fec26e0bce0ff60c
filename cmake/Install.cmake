# "cmake --install BUILD --prefix FOLDER" makes a folder that runs and exports by itself: the program, the prebuilt plug-ins,
# the installer builder, and the sources that a plug-in is compiled from when its prebuilt one is missing.

set (CMAKE_INSTALL_MESSAGE NEVER) # every start from source installs what an export compiles

if (POLICY CMP0177) # folders may be given with a "." in them
    cmake_policy (SET CMP0177 NEW)
endif()

if (APPLE)
    set (home Vantrel.app/Contents/Resources)
    set (system macOS)
else()
    set (home .)
    set (system Linux)
endif()

install (TARGETS Vantrel RUNTIME DESTINATION . BUNDLE DESTINATION .)
install (FILES "${CMAKE_SOURCE_DIR}/LICENSE" DESTINATION "${home}")
install (DIRECTORY "${CMAKE_RUNTIME_OUTPUT_DIRECTORY}/Scripts" DESTINATION "${home}" USE_SOURCE_PERMISSIONS)

foreach (target_and_name VantrelExportFX:VantrelFX VantrelExport:Vantrel)
    string (REPLACE ":" ";" pair "${target_and_name}")
    list (POP_FRONT pair target name)
    install (DIRECTORY "${CMAKE_RUNTIME_OUTPUT_DIRECTORY}/${target}.vst3/"
        DESTINATION "${home}/PrebuiltTemplates/${system}/VST3/${name}.vst3" USE_SOURCE_PERMISSIONS)
endforeach()

# ---- What an export compiles
set (own "${CMAKE_SOURCE_DIR}/export/compile/sources")
set (module "${home}/VantrelModule")
set (compile COMPONENT compile)

install (CODE "file (REMOVE_RECURSE \"\$ENV{DESTDIR}\${CMAKE_INSTALL_PREFIX}/${module}\")" ${compile}) # all that lies there is compiled
install (FILES "${juce_source}/CMakeLists.txt" "${juce_source}/LICENSE.md" DESTINATION "${home}/Modules/JUCE" ${compile})
install (DIRECTORY "${juce_source}/modules" DESTINATION "${home}/Modules/JUCE" MESSAGE_NEVER ${compile})
install (DIRECTORY "${juce_source}/extras/Build" DESTINATION "${home}/Modules/JUCE/extras" MESSAGE_NEVER ${compile})
install (FILES "${own}/ApplyVantrelJucePatches.cmake" DESTINATION "${home}/CMake" ${compile})

set (template_names "PluginProcessor|PluginEditor|GUIRenderer|ExportPresetBrowser|PluginExpansionBrowser")
file (GLOB_RECURSE template_files CONFIGURE_DEPENDS "${CMAKE_SOURCE_DIR}/plugin/*")
list (FILTER template_files INCLUDE REGEX "/(${template_names})\\.(cpp|h)$")
install (FILES ${template_files} "${own}/PluginData.h" DESTINATION "${home}/ExportTemplate/Source" ${compile})

# The folders of the plug-in's library and of all that it builds on.
set (waiting plugin)
set (folders cmake)

while (waiting)
    list (POP_FRONT waiting library)

    if (TARGET ${library})
        get_target_property (folder ${library} SOURCE_DIR)
        file (RELATIVE_PATH folder "${CMAKE_SOURCE_DIR}" "${folder}")

        if (folder IN_LIST libraries AND NOT folder IN_LIST folders)
            get_target_property (lower ${library} LINK_LIBRARIES)
            list (APPEND folders "${folder}")
            list (APPEND waiting ${lower})
        endif()
    endif()
endwhile()

foreach (folder IN LISTS folders)
    install (DIRECTORY "${CMAKE_SOURCE_DIR}/${folder}/" DESTINATION "${module}/${folder}" MESSAGE_NEVER ${compile}
        PATTERN CMakeLists.txt EXCLUDE PATTERN generator EXCLUDE)
endforeach()

configure_file ("${own}/VantrelModule.cmake.in" "${CMAKE_BINARY_DIR}/VantrelModule.cmake" @ONLY)
install (FILES "${CMAKE_BINARY_DIR}/VantrelModule.cmake" DESTINATION "${module}" RENAME CMakeLists.txt ${compile})
install (FILES "${own}/CompiledIdentity.h" "${CMAKE_BINARY_DIR}/plugin/Licences.txt" DESTINATION "${module}" ${compile})
install (DIRECTORY "${CMAKE_BINARY_DIR}/resources/generated" DESTINATION "${module}/resources" MESSAGE_NEVER ${compile})

# The same beside the program in the build folder. Not part of every build: it is thousands of files.
add_custom_target (VantrelExportSources
    COMMAND "${CMAKE_COMMAND}" --install "${CMAKE_BINARY_DIR}" --config $<CONFIG> --component compile
        --prefix "${CMAKE_RUNTIME_OUTPUT_DIRECTORY}"
    COMMENT "Copying the sources that an export compiles"
    VERBATIM)
add_dependencies (VantrelExportSources resources)
