#include "library/templates/TemplateBuilder.h"

#include "library/templates/PresetList.h"
#include "library/templates/TemplateLayers.h"
#include "model/interface/InterfaceTree.h"
#include "resources/TemplateAssets.h"

namespace
{
    constexpr int canvasWidth = 1180, canvasHeight = 680;
    constexpr auto typeface = "Arial Regular";

    juce::String getPath (const juce::File& folder, const juce::String& pictureName)
    {
        return folder.getChildFile (pictureName + ".png").getFullPathName();
    }
}

TemplateBuilder::TemplateBuilder (const juce::String& name, bool shouldBeEffect)
    : isEffect (shouldBeEffect), assets (getProfessionalTemplateAssetsDirectory())
{
    const auto background = getStyledName ("bg_v7");

    gui = { IDs::GUI,
            { { IDs::name, name },
              { IDs::guiW, canvasWidth }, { IDs::guiH, canvasHeight },
              { IDs::bgImageName, background }, { IDs::bgImagePath, getPath (assets, background) }, { IDs::bgImageOnOff, true },
              { IDs::bgColor, isEffect ? "ff171b1c" : "ff121826" },
              { IDs::hueSaturationOn, false }, { IDs::hue, 50.0 }, { IDs::saturation, 50.0 }, { IDs::lightness, 0.0 },
              { IDs::editorShowGrid, false }, { IDs::editorGridW, 20 }, { IDs::editorGridH, 20 }, { IDs::editorSnapToGrid, true },
              { IDs::selectedComp, 0 }, { IDs::activeLayerIndex, 0 },
              { IDs::defaultPluginType, isEffect ? "FX" : "Instrument" }, { IDs::pluginType, isEffect ? "fx" : "instrument" },
              { IDs::professionalTemplateVersion, version } },
            { juce::ValueTree (IDs::LAYERS), juce::ValueTree (IDs::IMAGES) } };
}

void TemplateBuilder::usePlainBackground (const juce::String& colour)
{
    setProperties (gui, { { IDs::bgImageOnOff, false }, { IDs::bgImageName, "" }, { IDs::bgImagePath, "" }, { IDs::bgColor, colour } });
}

juce::ValueTree TemplateBuilder::finish()
{
    assignProfessionalTemplateAssetLayers (gui);
    return gui;
}

juce::String TemplateBuilder::getStyledName (const juce::String& picture) const
{
    return (isEffect ? "vantrel_professional_fx_" : "vantrel_professional_synth_") + picture;
}

juce::ValueTree TemplateBuilder::add (juce::ValueTree node)
{
    gui.appendChild (node, nullptr);
    ++compIndex;
    return node;
}

juce::ValueTree TemplateBuilder::add (NodeBuilder build, int index, Area area)
{
    // the builder fits a control of its usual size into the canvas, which may move it
    const auto node = build (index, compIndex, area.getX(), area.getY(), canvasWidth, canvasHeight);
    setProperties (node, { { IDs::x, area.getX() }, { IDs::y, area.getY() }, { IDs::w, area.getWidth() }, { IDs::h, area.getHeight() } });
    return add (node);
}

//==============================================================================
void TemplateBuilder::addPanels (std::span<const Panel> panels)
{
    for (const auto& [title, panelId, area, colours] : panels)
        add ({ IDs::PanelContainer,
               { { IDs::index, nextIndex (ControlType::panelContainer) }, { IDs::compIndex, compIndex },
                 { IDs::x, area.getX() }, { IDs::y, area.getY() },
                 { IDs::width, area.getWidth() }, { IDs::height, area.getHeight() },
                 { IDs::w, area.getWidth() }, { IDs::h, area.getHeight() },
                 { IDs::title, title }, { IDs::expanded, true }, { IDs::visible, true },
                 { IDs::panelId, panelId }, { IDs::panelToggleGroup, "" },
                 { IDs::bgColor, (juce::int64) colours.background }, { IDs::headerColor, (juce::int64) colours.header },
                 { IDs::borderColor, (juce::int64) colours.border } } });
}

void TemplateBuilder::makeLabel (const Label& label)
{
    const auto& area = label.area;
    add (createCustomLabelState (nextIndex (ControlType::label), compIndex, area.getX(), area.getY(), area.getWidth(), area.getHeight(),
                                 label.colour, label.text, label.fontHeight, typeface));
}

void TemplateBuilder::addLabels (std::span<const Label> labels)
{
    for (const auto& label : labels)
        makeLabel (label);
}

void TemplateBuilder::makeKnobSized (const juce::String& linkID, int x, int y, int size)
{
    const auto strip = getStyledName ("knob");
    add (createCustomKnobState (nextIndex (ControlType::knob), compIndex, x, y, size, size, getPath (assets, strip), strip, 128, 128,
                                linkID, false));
}

void TemplateBuilder::addKnobs (std::span<const Knob> knobs, const KnobLook& look)
{
    for (const auto& knob : knobs)
    {
        makeKnobSized (knob.linkID, knob.x, knob.y, look.size);
        makeLabel ({ knob.caption, Area (knob.x, knob.y + look.size, look.size, look.captionHeight).expanded (look.overhang, 0),
                    look.fontHeight, look.captionColour });
    }
}

void TemplateBuilder::makeFader (const juce::String& linkID, Area area)
{
    const auto thumb = getStyledName ("fader");
    add (createCustomFaderState (nextIndex (ControlType::fader), compIndex, area.getX(), area.getY(), area.getWidth(), area.getHeight(),
                                 thumb, getPath (assets, thumb), linkID, false));
}

//==============================================================================
juce::ValueTree TemplateBuilder::addButton (const juce::String& linkID, const juce::String& pictureName,
                                            juce::Point<int> pictureSize, Area area)
{
    const auto on = pictureName + "_on", off = pictureName + "_off";
    const auto button = add (createButtonState, nextIndex (ControlType::button), area);

    setProperties (button, { { IDs::onImageName, on }, { IDs::onImagePath, getPath (assets, on) },
                             { IDs::offImageName, off }, { IDs::offImagePath, getPath (assets, off) },
                             { IDs::onButtonW, pictureSize.x }, { IDs::onButtonH, pictureSize.y },
                             { IDs::offButtonW, pictureSize.x }, { IDs::offButtonH, pictureSize.y },
                             { IDs::linkID, linkID } });
    return button;
}

void TemplateBuilder::makeTemplateToggleButton (const juce::String& linkID, const juce::String& text,
                                                const juce::String& pictureName, Area area, bool isOn)
{
    setProperties (addButton (linkID, pictureName, { 176, 46 }, area),
                   { { IDs::text, text }, { IDs::toggleState, isOn }, { IDs::componentValue, isOn ? 1.0 : 0.0 } });
}

void TemplateBuilder::addBrowserCluster()
{
    addButton ("togglePresetBrowser", getStyledName ("preset"), { 260, 68 }, { 658, 38, 130, 34 });
    addButton ("toggleExpansionBrowser", getStyledName ("expansion"), { 260, 68 }, { 796, 38, 148, 34 });

    add (createCustomDropDownState (nextIndex (ControlType::dropDown), compIndex, 958, 36, 164, 36,
                                    "ffffffff", "cc0d1116", isEffect ? "88ff8a3d" : "882ee8c7", "ffffffff",
                                    "Preset Select", typeface, false));

    const auto drawer = isEffect ? Area (750, 196, 362, 132) : Area (962, 276, 158, 132);

    for (const auto* mode : { "preset", "expansion" })
        setProperties (add (createExpansionBrowserState, nextIndex (ControlType::browser), drawer),
                       { { IDs::browserMode, mode }, { IDs::visible, false } });
}

//==============================================================================
void TemplateBuilder::addPicture (const juce::String& pictureName, Area area)
{
    add (createStaticImageState (juce::File (getPath (assets, pictureName)), nextIndex (ControlType::staticImage), compIndex,
                                 area.getX(), area.getY(), area.getWidth(), area.getHeight()));
}

juce::ValueTree TemplateBuilder::addVisualEQ (Area area)    { return add (createVisualEQState, 0, area); }

juce::ValueTree TemplateBuilder::addMeter (int index, const juce::String& linkID, Area area)
{
    return add (createMeterState, index, area).setProperty (IDs::linkID, linkID, nullptr);
}

juce::ValueTree TemplateBuilder::addVUMeter (int index, Area area)
{
    const auto strip = getStyledName ("vu");
    const auto meter = add (createVUMeterState, index, area);

    setProperties (meter, { { IDs::stripImageName, strip }, { IDs::stripImagePath, getPath (assets, strip) },
                            { IDs::imageWidth, 256 }, { IDs::frameHeight, 128 } });
    return meter;
}

void TemplateBuilder::addMidiMeter (Area area)    { add (createMidiMeterState, 0, area); }

void TemplateBuilder::addKeyboard (Area area)
{
    constexpr float sixOctaves = 0.1578f; // width of a key, so that their 43 white keys fill 860 pixels

    add (createCustomKeyboardState (0, compIndex, area.getX(), area.getY(), area.getWidth(), area.getHeight(), sixOctaves, 24.0f, 96.0f,
                                    "fff2f6f7", "ff08090d", "5546d8c6", "662ee8c7", "ff2ee8c7"));
}
