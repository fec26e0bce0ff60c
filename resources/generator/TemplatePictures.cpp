#include "resources/generator/TemplatePictures.h"

namespace
{
    const FlatPanel labPanels[]
    {
        { "curve",   "CURVE EDITOR",          720, 236, 0xdd0f151b, 0xee071017, 0xff37d7ff },
        { "global",  "GLOBAL TONE AND VIEW",  360, 236, 0xee101720, 0xee151018, 0xffffb24a },
        { "bands",   "FIVE BAND CONTROLS",    720, 164, 0xee101720, 0xee111016, 0xffffb24a },
        { "dynamic", "DYNAMIC AND MULTIBAND", 360, 164, 0xee101720, 0xee1a1016, 0xffff5e8a },
        { "graphic", "GRAPHIC EQ",            720, 116, 0xdd0f151b, 0xee071017, 0xff37d7ff, 10, { 57, 36, 30, 56 } },
        { "output",  "OUTPUT",                360, 116, 0xee101720, 0xee17120e, 0xffffb24a, 1, { 322, 34, 26, 62 } }
    };

    juce::String getSuffix (bool isLit)    { return isLit ? "_on.png" : "_off.png"; }
}

void drawTemplatePictures (const juce::Typeface::Ptr& typeface, const std::function<void (const juce::String&, const juce::Image&)>& save)
{
    for (const auto isEffect : { false, true })
    {
        const juce::String style (isEffect ? "fx" : "synth");
        const auto prefix = "vantrel_professional_" + style + "_";

        save (prefix + "bg_v7.png", drawTemplateBackground (typeface, isEffect));
        save (prefix + "knob.png", drawKnobFilmstrip (isEffect));
        save (prefix + "fader.png", drawFaderThumb (isEffect));
        save (prefix + "vu.png", drawVuFilmstrip (isEffect));
        save ("thumbnail_" + style + ".png", drawTemplateThumbnail (typeface, isEffect));

        for (const auto isLit : { false, true })
        {
            save (prefix + "preset" + getSuffix (isLit), drawBrowserButtonImage (typeface, "PRESETS", isLit, isEffect));
            save (prefix + "expansion" + getSuffix (isLit), drawBrowserButtonImage (typeface, "EXPANSIONS", isLit, isEffect));
        }
    }

    for (const auto isLit : { false, true })
    {
        save ("vantrel_synth_enable" + getSuffix (isLit), drawPanelToggleButtonImage (typeface, "SYNTH", juce::Colour (0xff35f4cf), isLit));
        save ("vantrel_hybrid_enable" + getSuffix (isLit),
              drawPanelToggleButtonImage (typeface, "HYBRID", juce::Colour (0xff7aa7ff), isLit));
    }

    for (const auto& panel : labPanels)
        save ("vantrel_adv_eq_flat_" + juce::String (panel.name) + ".png", drawFlatPanel (typeface, panel));

    save ("vantrel_eq_fader_track.png", drawFaderTrackImage());

    // for controls that lie unseen over a picture of their own
    save ("vantrel_eq_hotspot_knob.png", juce::Image (juce::Image::ARGB, 128, 128, true));
    save ("vantrel_eq_hotspot_fader.png", juce::Image (juce::Image::ARGB, 92, 138, true));

    save ("thumbnail_eq.png", drawEqTemplateThumbnail (typeface));
}
