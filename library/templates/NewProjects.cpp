#include "library/templates/NewProjects.h"

#include "model/IDs.h"
#include "model/instrument/DefaultTrees.h"
#include "model/interface/InterfaceTree.h"
#include "services/FileUtil.h"
#include "services/TreeFiles.h"

static juce::ValueTree createAppState (const juce::ValueTree& gui)
{
    return { IDs::VANTREL_STATE, { { IDs::vantrelVersion, VANTREL_VERSION }, { IDs::projectIsPublic, true } },
             { createInstrumentState(), gui } };
}

juce::ValueTree createBlankAppState()
{
    auto gui = createBlankGUIState();
    gui.appendChild (juce::ValueTree (IDs::IMAGES), nullptr);
    return createAppState (gui);
}

juce::ValueTree createNewProjectState()
{
    auto project = createBlankAppState();
    const auto defaults = loadInstrumentFromDisk (FileUtil::getProjectTemplatesDirectory().getChildFile ("Default.vntrl"));

    if (const auto gui = defaults.getChildWithName (IDs::GUI); gui.isValid())
        project.getChildWithName (IDs::GUI).copyPropertiesAndChildrenFrom (gui, nullptr);

    return project;
}

namespace
{
    struct Caption { int x, y, w, h; const char* text; float fontHeight; };
    struct Control { int x, y; const char* link; };

    constexpr int knobSize = 54, captionHeight = 20;
    constexpr float fiveOctaves = 0.228f; // width of a key, so that their 36 white keys fill the keyboard

    constexpr Control knobs[] { { 50, 90, "Attack" }, { 160, 90, "Decay" }, { 270, 90, "Sustain" }, { 380, 90, "Release" },
                                { 50, 190, "Filter Cutoff" }, { 160, 190, "Chorus Mix" },
                                { 270, 190, "Delay Mix" }, { 380, 190, "Reverb Mix" } };
    constexpr Control faders[] { { 540, 90, "Drive" }, { 600, 90, "Gain" } };
    constexpr Control dropDowns[] { { 680, 90, "Preset Select" }, { 680, 130, "Filter Type" } };
}

juce::ValueTree createGreenDefaultAppState()
{
    auto gui = createGUIState();
    gui.setProperty (IDs::bgColor, "ff5ca47e", nullptr)
       .setProperty (IDs::bgImageOnOff, false, nullptr)
       .setProperty (IDs::guiW, 1000, nullptr)
       .setProperty (IDs::guiH, 600, nullptr);

    juce::ValueTree images { IDs::IMAGES };
    gui.appendChild (images, nullptr);

    const auto add = [&] (const juce::ValueTree& control) { gui.appendChild (control, nullptr); };
    const auto next = [&] { return gui.getNumChildren() + 1; }; // children count from 1
    const auto assets = FileUtil::getAssetsFile();
    const auto typeface = juce::Font::getDefaultSansSerifFontName();

    int plates = 0, labels = 0, index = 0;
    const auto plate = assets.getChildFile ("default_static.png");

    for (const auto x : { 20, 510 })
        add (createStaticImageState (plate, plates++, next(), x, 50, 470, 260));

    if (plate.existsAsFile())
        addImageFileToImagesState (images, plate, 1.0f);

    const auto addLabel = [&] (const Caption& caption)
    {
        add (createCustomLabelState (labels++, next(), caption.x, caption.y, caption.w, caption.h, "ffffffff",
                                     caption.text, caption.fontHeight, typeface));
    };

    addLabel ({ 20, 12, 300, 30, "VANTREL", 24.0f });

    for (const auto& knob : knobs)
    {
        add (createCustomKnobState (index++, next(), knob.x, knob.y, knobSize, knobSize,
                                    assets.getChildFile ("default_knob.png").getFullPathName(), "default_knob",
                                    256, 256, knob.link, false));
        addLabel ({ knob.x - 25, knob.y + knobSize, knobSize + 50, captionHeight, knob.link, 13.0f });
    }

    index = 0;

    for (const auto& fader : faders)
        add (createCustomFaderState (index++, next(), fader.x, fader.y, 28, 156, "default_vertfader",
                                     assets.getChildFile ("default_vertfader.png").getFullPathName(), fader.link, false));

    index = 0;

    for (const auto& dropDown : dropDowns)
        add (createCustomDropDownState (index++, next(), dropDown.x, dropDown.y, 130, 25, "ffffffff", "ff263238", "ff8e989b", "ffffffff",
                                        dropDown.link, typeface, false));

    add (createCustomSpectrumAnalyzerState (0, next(), 680, 180, 280, 110, "ff263238", "ffffffff"));

    for (int pad = 0; pad < 4; ++pad)
        add (createDrumPadState (pad, next(), 20 + 112 * pad, 330, 1000, 600));

    add (createCustomKeyboardState (0, next(), 20, 520, 960, 60, fiveOctaves, 36.0f, 96.0f,
                                   "ffffffff", "ff000000", "66000000", "80ffff00", "ffb6b600"));

    return createAppState (gui);
}
