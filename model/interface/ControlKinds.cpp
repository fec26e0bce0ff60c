#include "model/IDs.h"
#include "model/interface/ControlKinds.h"

const std::vector<ControlKind>& getControlKinds()
{
    static const ImageProperties strip { IDs::stripImageName, IDs::stripImagePath },
                                 cap   { IDs::faderImageName, IDs::faderImagePath },
                                 on    { IDs::onImageName, IDs::onImagePath },
                                 off   { IDs::offImageName, IDs::offImagePath },
                                 pad   { IDs::drumImageName, IDs::drumImagePath },
                                 still { IDs::staticImageName, IDs::staticImagePath };

    using Type = ControlType;

    static const std::vector<ControlKind> kinds
    {
        { Type::knob,            IDs::KNOB,            {},                                            1,  IDs::knobIndex,            "Knob",              "Knob",              { strip } },
        { Type::fader,           IDs::FADER,           {},                                            2,  IDs::faderIndex,           "Fader",             "Fader",             { cap } },
        { Type::button,          IDs::BUTTON,          {},                                            3,  IDs::buttonIndex,          "Button",            "Button",            { on, off } },
        { Type::label,           IDs::LABEL,           {},                                            4,  IDs::labelIndex,           "Label",             "Label",             {} },
        { Type::dropDown,        IDs::DROPDOWN,        {},                                            5,  IDs::dropDownIndex,        "DropDown",          "Drop-down",         {} },
        { Type::meter,           IDs::METER,           {},                                            6,  IDs::meterIndex,           "Meter",             "Meter",             { on, off } },
        { Type::vuMeter,         IDs::VUMETER,         {},                                            7,  IDs::vuMeterIndex,         "VU Meter",          "VU Meter",          { strip } },
        { Type::keyboard,        IDs::KEYBOARD,        {},                                            8,  IDs::keyboardIndex,        "Keyboard",          "Keyboard",          {} },
        { Type::drumPad,         IDs::DRUMPAD,         {},                                            9,  IDs::drumIndex,            "DrumPad",           "Drum Pad",          { pad } },
        { Type::midiMeter,       IDs::MIDIMETER,       {},                                            10, IDs::midiMeterIndex,       "MIDI Meter",        "MIDI Meter",        { on, off } },
        { Type::vendorButton,    IDs::VENDORBUTTON,    {},                                            11, IDs::vendorButtonIndex,    "Vendor Button",     "Vendor Button",     {} },
        { Type::analyzer,        IDs::ANALYZER,        {},                                            12, IDs::analyzerIndex,        "Analyzer",          "Spectrum Analyzer", {} },
        { Type::tabbedContainer, IDs::TABBEDCONTAINER, { IDs::TabbedContainer, IDs::Tabs, IDs::Tab }, 13, IDs::tabbedContainerIndex, "Tabbed Container",  "Tabbed Container",  {} },
        { Type::visualEQ,        IDs::VisualEQ,        {},                                            14, IDs::visualEQIndex,        "Visual EQ",         "Visual EQ",         {} },
        { Type::browser,         IDs::ASSETBROWSER,    {},                                            15, IDs::browserIndex,         "Expansion Browser", "Expansion Browser", {} },
        { Type::staticImage,     IDs::STATICIMAGE,     {},                                            0,  IDs::staticImageIndex,     "Image",             "Static Image",      { still } },
        { Type::led,             IDs::LED,             { IDs::Led },                                  0,  IDs::ledIndex,             "LED",               "LED",               {} },
        { Type::panelContainer,  IDs::PanelContainer,  { IDs::PANELCONTAINER, IDs::Panel },           0,  IDs::index,                "Panel",             "Panel",             {} }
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
