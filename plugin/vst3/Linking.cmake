# How a VST3 module is linked, prebuilt or compiled by an export.
#
# A host loads many copies of it. Only three names may be seen outside, else the system merges the copies' static objects:
# one plug-in then shows another's name, and the host crashes.
function (vantrel_link_as_plugin target)
    if (APPLE)
        target_link_options (${target} PRIVATE "LINKER:-exported_symbols_list,${CMAKE_CURRENT_FUNCTION_LIST_DIR}/exports.txt")
    elseif (UNIX)
        # Customers need only the libraries that it really calls.
        target_link_options (${target} PRIVATE LINKER:--as-needed "LINKER:--version-script=${CMAKE_CURRENT_FUNCTION_LIST_DIR}/exports.map"
            "$<$<CONFIG:Release>:LINKER:--strip-all>")

        if (NOT VANTREL_SANITIZER) # its runtime is the host's
            target_link_options (${target} PRIVATE LINKER:--no-undefined)
        endif()
    endif()
endfunction()
