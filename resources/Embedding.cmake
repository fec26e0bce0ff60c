# Which files are embedded; "artwork" is the folder with the generated ones. Also read when an export compiles a plug-in.
set (font "${CMAKE_CURRENT_LIST_DIR}/fonts/roboto.ttf")
set (icons "${CMAKE_CURRENT_LIST_DIR}/icons")

set (impulse_responses "Large Church.aif" "Large Hall.aif" "Large Plate.aif" "Large Room.aif" "Space4ArtGallery.wav")
set (control_images
    default_bg.png
    default_checkbox_off.png
    default_checkbox_on.png
    default_drumpad.png
    default_drumpad_bw.png
    default_knob.png
    default_offButton.png
    default_offmeter.png
    default_onButton.png
    default_onmeter.png
    default_static.png
    default_vertfader.png
    default_vumeter.png)
set (pictures vantrel_eq_showcase_bg.png)
set (template_thumbnails thumbnail_synth.png thumbnail_fx.png thumbnail_eq.png)
set (template_images
    vantrel_eq_fader_track.png
    vantrel_eq_hotspot_fader.png
    vantrel_eq_hotspot_knob.png
    vantrel_hybrid_enable_off.png
    vantrel_hybrid_enable_on.png
    vantrel_synth_enable_off.png
    vantrel_synth_enable_on.png)

foreach (picture bg_v7 knob fader vu preset_off preset_on expansion_off expansion_on)
    list (APPEND template_images vantrel_professional_synth_${picture}.png vantrel_professional_fx_${picture}.png)
endforeach()

foreach (panel curve global bands dynamic graphic output)
    list (APPEND template_images vantrel_adv_eq_flat_${panel}.png)
endforeach()

foreach (group impulse_responses control_images pictures template_images template_thumbnails)
    list (TRANSFORM ${group} PREPEND "${artwork}/")
endforeach()

file (GLOB generator_sources CONFIGURE_DEPENDS generator/*.cpp)
function (vantrel_embed_resources target)
    vantrel_embed_files (${target} GuiAssetsData GuiAssetsData ${pictures})
    vantrel_embed_files (${target} ConvolutionData ConvolutionData ${impulse_responses})
    vantrel_embed_files (${target} IconsData IconsData
        "${icons}/gui_editor.svg" "${icons}/house-solid.svg" "${icons}/mapping_editor.svg" "${icons}/settings.svg")
    vantrel_embed_files (${target} RobotoFontData RobotoFontData "${font}")
    vantrel_embed_files (${target} ControlImagesData ControlImagesData ${control_images})
    vantrel_embed_files (${target} TemplateImagesData TemplateImagesData ${template_images})
    vantrel_embed_files (${target} TemplateThumbnailsData TemplateThumbnailsData ${template_thumbnails})
endfunction()
