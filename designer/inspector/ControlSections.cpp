#include "designer/inspector/ControlSections.h"

#include "designer/canvas/GUIView.h"
#include "designer/inspector/AssignmentRows.h"
#include "designer/inspector/InspectorRows.h"
#include "designer/inspector/LinkRows.h"
#include "designer/inspector/PresetBrowserRows.h"
#include "model/interface/InterfaceVisibility.h"
#include "model/visualeq/VisualEQIDs.h"
#include "services/AutomaticChange.h"
#include "services/RUndoManager.h"

namespace
{
    /** The control whose rows are wanted, and the rows that most kinds have. */
    struct Selected
    {
        RowTable position() const
        {
            return { { "X point", IDs::x, Rows::coordinate (canvas) },
                     { "Y point", IDs::y, Rows::coordinate (canvas) },
                     { "Width",   IDs::w, Rows::length() },
                     { "Height",  IDs::h, Rows::length() } };
        }

        RowSpec tab() const        { return createContainerAssignmentProperty (node); }
        RowSpec panel() const      { return createPanelAssignmentProperty (node); }
        RowTable place() const     { return position() + RowTable { tab(), panel() }; }

        RowKind image (const juce::Identifier& path, const juce::String& chooserTitle, PicturePart shownPart = PicturePart::whole) const
        {
            return Rows::image (canvas, path, chooserTitle, shownPart);
        }

        const juce::ValueTree& node;
        GUIView& canvas;
    };

    RowSpec opacity()
    {
        return { "Opacity", IDs::opacity, Rows::slider ({ 0, 1, 0.001 }), 1.0 };
    }

    RowSpec frameHeight()                                        { return { "Frame Height", IDs::frameHeight, Rows::length() }; }
    RowSpec toggleMode()                                         { return { "Toggle Mode", IDs::toggle, Rows::toggle ("On") }; }
    RowSpec onOffView (const juce::String& buttonText = "On")    { return { "ON/OFF View", IDs::toggleState, Rows::toggle (buttonText) }; }

    RowTable buttonStyle (const Selected& selected)
    {
        return { opacity(),
                 { "Load On Button",  IDs::onImageName,  selected.image (IDs::onImagePath, "Select a button image for the ON position") },
                 { "Load Off Button", IDs::offImageName, selected.image (IDs::offImagePath, "Select a button image for the OFF position") } };
    }

    RowKind midiNotes()
    {
        juce::StringArray names;

        for (int note = 0; note < 128; ++note)
            names.add (juce::MidiMessage::getMidiNoteName (note, true, true, 3) + " (" + juce::String (note) + ")");

        return Rows::choice (names);
    }

    /** The others of its group close in the same undo step. */
    RowKind panelVisibility (GUIView& canvas)
    {
        return Rows::with (Rows::toggle ("Visible"), [&canvas] (PropertyRow& row)
        {
            row.writer = [&canvas, node = row.getNode()] (const juce::var& isShown)
            {
                showPanel (canvas.getControlNodes(), node[IDs::panelId], isShown, RUndoManager::get());
            };
        });
    }

    //==============================================================================
    PropertyGroups createKnobComponents (const Selected& selected)
    {
        return { "Knob",
                 selected.place(),
                 { opacity(),
                   { "Load film-strip knob", IDs::stripImageName, Rows::filmStrip (selected.canvas, "Select a film strip knob image") },
                   frameHeight() },
                 getSliderLinkRows (selected.node, selected.canvas) };
    }

    PropertyGroups createFaderComponents (const Selected& selected)
    {
        return { "Fader",
                 selected.position() + RowTable { selected.tab() },
                 { opacity(),
                   { "Load fader image", IDs::faderImageName, selected.image (IDs::faderImagePath, "Select a fader image", PicturePart::cap) } },
                 getSliderLinkRows (selected.node, selected.canvas) };
    }

    PropertyGroups createButtonComponents (const Selected& selected)
    {
        return { "Button", selected.place(), buttonStyle (selected), { toggleMode(), onOffView(), selected.panel(), getToggleLinkRow() } };
    }

    PropertyGroups createLabelComponents (const Selected& selected)
    {
        return { "Label",
                 selected.position() + RowTable { selected.tab(), { "Label text", IDs::text, Rows::multiLineText (500) } },
                 { { "Font Height", IDs::fontHeight,    Rows::slider ({ 5, 72, 1, 1, " points" }) },
                   { "Typeface",    IDs::labelTypeface, Rows::typeface() },
                   { "Text Color",  IDs::textColor,     Rows::colour() } },
                 { selected.panel(), getToggleLinkRow(), toggleMode(), onOffView() } };
    }

    PropertyGroups createDropDownComponents (const Selected& selected)
    {
        const auto& textColour = selected.node[IDs::textColor];

        return { "Drop Down",
                 selected.place() + RowTable { { "Center Text On/Off", IDs::centeredText, Rows::toggle ("On") } },
                 { { "Background Color",       IDs::bgColor,                 Rows::colour() },
                   { "Text Color",             IDs::textColor,               Rows::colour() },
                   { "Outline Color",          IDs::outlineColor,            Rows::colour() },
                   { "Arrow Color",            IDs::arrowColor,              Rows::colour() },
                   { "Popup Color",            IDs::popupBackgroundColor,    Rows::colour() },
                   { "Popup Text Color",       IDs::popupTextColor,          Rows::colour(), textColour },
                   { "Popup Hover Color",      IDs::popupHighlightColor,     Rows::colour() },
                   { "Popup Hover Text Color", IDs::popupHighlightTextColor, Rows::colour(), textColour },
                   { "Typeface",               IDs::dropDownTypeface,        Rows::typeface() } },
                 { getLinkChooserRow (selected.canvas, choiceParameter),
                   { "Preset Type", IDs::presetType, Rows::choice ({ "Instrument", "FX Chain" }) } } };
    }

    PropertyGroups createMeterComponents (const Selected& selected)
    {
        return { "Meter",
                 selected.place(),
                 { opacity(),
                   { "Load On Meter",  IDs::onImageName,  selected.image (IDs::onImagePath, "Select the on meter image") },
                   { "Load Off Meter", IDs::offImageName, selected.image (IDs::offImagePath, "Select the off meter image") } },
                 getMeterRows() };
    }

    PropertyGroups createVUMeterComponents (const Selected& selected)
    {
        return { "VU Meter",
                 selected.place(),
                 { opacity(),
                   { "Load film-strip meter", IDs::stripImageName, Rows::filmStrip (selected.canvas, "Select a film strip meter image") },
                   frameHeight() },
                 getMeterRows() };
    }

    PropertyGroups createAnalyzerComponents (const Selected& selected)
    {
        return { "Analyzer",
                 selected.place(),
                 { { "Background Color", IDs::bgColor,   Rows::colour() },
                   { "Frequency Color",  IDs::freqColor, Rows::colour() } },
                 {} };
    }

    PropertyGroups createMidiMeterComponents (const Selected& selected)
    {
        return { "Midi Meter", selected.place(), buttonStyle (selected), { onOffView() } };
    }

    PropertyGroups createKeyboardComponents (const Selected& selected)
    {
        return { "Keyboard",
                 selected.place(),
                 { { "White key Color",      IDs::whiteNoteColor,    Rows::colour() },
                   { "Black key Color",      IDs::blackNoteColor,    Rows::colour() },
                   { "Line Color",           IDs::lineColor,         Rows::colour() },
                   { "Key over Color",       IDs::keyOverColor,      Rows::colour() },
                   { "Key Down Color",       IDs::keyDownColor,      Rows::colour() },
                   { "Key not mapped Color", IDs::keynotMappedColor, Rows::colour() },
                   { "Key Size",             IDs::keyWidth,          Rows::slider ({ 0, 1, 0.001 }) } },
                 { { "Keyboard Range", IDs::keyRangeStart, Rows::range (IDs::keyRangeEnd, { 0, 127, 1 }) } } };
    }

    PropertyGroups createDrumPadComponents (const Selected& selected)
    {
        return { "Drum Pad",
                 selected.place(),
                 { opacity(),
                   { "Load Drum Pad", IDs::drumImageName,   selected.image (IDs::drumImagePath, "Select a drum pad image", PicturePart::half) },
                   { "Colorize",      IDs::colorizeDrumPad, Rows::toggle() },
                   { "Pad Color",     IDs::drumPadOffColor, Rows::colour() },
                   { "Light Color",   IDs::drumPadOnColor,  Rows::colour() } },
                 { { "Midi Note", IDs::midiNote, midiNotes() }, onOffView ({}) } };
    }

    PropertyGroups createStaticImageComponents (const Selected& selected)
    {
        return { "Static Image",
                 selected.position() + RowTable { selected.tab() },
                 RowTable { { "Load Image", IDs::staticImageName,
                              selected.image (IDs::staticImagePath, "Select an image", PicturePart::still) } }
                     + getTintRows ("Off"),
                 { selected.panel() } };
    }

    PropertyGroups createVendorButtonComponents (const Selected& selected)
    {
        return { "Vendor Button",
                 selected.place() + RowTable { { "Vendor Name", IDs::vendorName, Rows::multiLineText (500) },
                                               { "Vendor URL",  IDs::vendorUrl,  Rows::multiLineText (2000) } },
                 { { "Button Off Color", IDs::buttonOffColor, Rows::colour() },
                   { "Button On Color",  IDs::buttonOnColor,  Rows::colour() },
                   { "Text Off Color",   IDs::textOffColor,   Rows::colour() },
                   { "Text On Color",    IDs::textOnColor,    Rows::colour() },
                   { "Border Color",     IDs::borderColor,    Rows::colour() } },
                 { onOffView() } };
    }

    PropertyGroups createTabbedContainerComponents (const Selected& selected)
    {
        return { "Tabbed Container", selected.position(), { opacity() }, {} };
    }

    PropertyGroups createPanelContainerComponents (const Selected& selected)
    {
        return { "Panel Container",
                 selected.position() + RowTable { { "Title",    IDs::title,    Rows::multiLineText (50) },
                                                  { "Expanded", IDs::expanded, Rows::toggle ("Expanded"), true },
                                                  { "Visible",  IDs::visible,  panelVisibility (selected.canvas), true } },
                 {},
                 { { "Toggle Group", IDs::panelToggleGroup, Rows::multiLineText (50) } } };
    }

    PropertyGroups createVisualEQComponents (const Selected& selected)
    {
        namespace EQ = Vantrel::VisualEQIDs;

        return { "VisualEQ",
                 selected.place(),
                 {},
                 { { "Use OpenGL",      EQ::useOpenGL,      Rows::toggle() },
                   { "Display Mode",    EQ::displayMode,    Rows::choice ({ "Parametric", "Graphic", "Both" }) },
                   { "Show Spectrum",   EQ::showSpectrum,   Rows::toggle(), true },
                   { "Show Post EQ",    EQ::showPostEQ,     Rows::toggle(), true },
                   { "Enable Glow",     EQ::enableGlow,     Rows::toggle(), true },
                   { "Enable Gradient", EQ::enableGradient, Rows::toggle(), true } } };
    }

    PropertyGroups createAssetBrowserComponents (const Selected& selected)
    {
        const auto modes = Rows::choice ({ "Expansion Browser", "Preset Browser" }, { "expansion", "preset" });

        PropertyGroups groups { "Expansion Browser",
                                selected.place() + RowTable { { "Browser Type", IDs::browserMode, modes } },
                                { opacity() },
                                { { "Trigger Panel ID", IDs::panelId, Rows::text (128) },
                                  { "Visible",          IDs::visible, Rows::toggle ("Visible"), true } } };

        if (selected.node[IDs::browserMode] != "preset")
            return groups;

        const AutomaticChange noWork; // and no undo step, which would take the node from under the rows
        const auto styles = selected.node.getRoot().getOrCreateChildWithName (IDs::DIALOGSTYLES, nullptr);

        return { "Preset Browser", groups.general, groups.style + getPresetBrowserColourRows (styles),
                 groups.control + getPresetBrowserLayoutRows (styles) };
    }
}

PropertyGroups getGroupsFor (const juce::ValueTree& control, GUIView& canvas)
{
    static constexpr std::pair<ControlType, PropertyGroups (*) (const Selected&)> builders[]
    {
        { ControlType::knob,            createKnobComponents },
        { ControlType::fader,           createFaderComponents },
        { ControlType::button,          createButtonComponents },
        { ControlType::label,           createLabelComponents },
        { ControlType::dropDown,        createDropDownComponents },
        { ControlType::meter,           createMeterComponents },
        { ControlType::vuMeter,         createVUMeterComponents },
        { ControlType::analyzer,        createAnalyzerComponents },
        { ControlType::keyboard,        createKeyboardComponents },
        { ControlType::drumPad,         createDrumPadComponents },
        { ControlType::midiMeter,       createMidiMeterComponents },
        { ControlType::vendorButton,    createVendorButtonComponents },
        { ControlType::staticImage,     createStaticImageComponents },
        { ControlType::tabbedContainer, createTabbedContainerComponents },
        { ControlType::browser,         createAssetBrowserComponents },
        { ControlType::visualEQ,        createVisualEQComponents },
        { ControlType::panelContainer,  createPanelContainerComponents }
    };

    for (const auto& [type, build] : builders)
        if (getControlKind (type).matches (control.getType()))
            return build ({ control, canvas });

    return {};
}
