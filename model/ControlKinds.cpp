#include "model/ControlKinds.h"
#include "model/IDs.h"

const std::vector<ControlKind>& getControlKinds()
{
    static const juce::Identifier none;
    static const ImageProperties strip { IDs::stripImageName, IDs::stripImagePath },
                                 cap   { IDs::faderImageName, IDs::faderImagePath },
                                 on    { IDs::onImageName, IDs::onImagePath },
                                 off   { IDs::offImageName, IDs::offImagePath },
                                 pad   { IDs::drumImageName, IDs::drumImagePath },
                                 still { IDs::staticImageName, IDs::staticImagePath };

    using Type = ControlType;

    static const std::vector<ControlKind> kinds
    {
        { Type::knob,            IDs::KNOB,            none,                 1,  IDs::knobIndex,            "Knob",              "Knob",              { strip } },
        { Type::fader,           IDs::FADER,           none,                 2,  IDs::faderIndex,           "Fader",             "Fader",             { cap } },
        { Type::button,          IDs::BUTTON,          none,                 3,  IDs::buttonIndex,          "Button",            "Button",            { on, off } },
        { Type::label,           IDs::LABEL,           none,                 4,  IDs::labelIndex,           "Label",             "Label",             {} },
        { Type::dropDown,        IDs::DROPDOWN,        none,                 5,  IDs::dropDownIndex,        "DropDown",          "Drop-down",         {} },
        { Type::meter,           IDs::METER,           none,                 6,  IDs::meterIndex,           "Meter",             "Meter",             { on, off } },
        { Type::vuMeter,         IDs::VUMETER,         none,                 7,  IDs::vuMeterIndex,         "VU Meter",          "VU Meter",          { strip } },
        { Type::keyboard,        IDs::KEYBOARD,        none,                 8,  IDs::keyboardIndex,        "Keyboard",          "Keyboard",          {} },
        { Type::drumPad,         IDs::DRUMPAD,         none,                 9,  IDs::drumIndex,            "DrumPad",           "Drum Pad",          { pad } },
        { Type::midiMeter,       IDs::MIDIMETER,       none,                 10, IDs::midiMeterIndex,       "MIDI Meter",        "MIDI Meter",        { on, off } },
        { Type::vendorButton,    IDs::VENDORBUTTON,    none,                 11, IDs::vendorButtonIndex,    "Vendor Button",     "Vendor Button",     {} },
        { Type::analyzer,        IDs::ANALYZER,        none,                 12, IDs::analyzerIndex,        "Analyzer",          "Spectrum Analyzer", {} },
        { Type::tabbedContainer, IDs::TABBEDCONTAINER, IDs::TabbedContainer, 13, IDs::tabbedContainerIndex, "Tabbed Container",  "Tabbed Container",  {} },
        { Type::visualEQ,        IDs::VisualEQ,        none,                 14, IDs::visualEQIndex,        "Visual EQ",         "Visual EQ",         {} },
        { Type::browser,         IDs::ASSETBROWSER,    none,                 15, IDs::browserIndex,         "Expansion Browser", "Expansion Browser", {} },
        { Type::staticImage,     IDs::STATICIMAGE,     none,                 0,  IDs::staticImageIndex,     "Image",             "Static Image",      { still } },
        { Type::led,             IDs::LED,             IDs::Led,             0,  IDs::ledIndex,             "LED",               "LED",               {} },
        { Type::panelContainer,  IDs::PanelContainer,  IDs::PANELCONTAINER,  0,  IDs::index,                "Panel",             "Panel",             {} }
    };

    return kinds;
}

const ControlKind& getControlKind (ControlType type)
{
    const auto& kind = getControlKinds()[(size_t) type];
    jassert (kind.type == type);
    return kind;
}

const ControlKind* findControlKind (const juce::Identifier& nodeType)
{
    for (const auto& kind : getControlKinds())
        if (kind.matches (nodeType))
            return &kind;

    return nullptr;
}

const std::vector<ImageProperties>& getAllImageProperties()
{
    static const auto all = []
    {
        std::vector<ImageProperties> found { { IDs::bgImageName, IDs::bgImagePath } };

        for (const auto& kind : getControlKinds())
            for (const auto& image : kind.images)
                if (std::none_of (found.begin(), found.end(), [&] (const auto& other) { return other.name == image.name; }))
                    found.push_back (image);

        return found;
    }();

    return all;
}
