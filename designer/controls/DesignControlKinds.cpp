#include "designer/controls/DesignControl.h"
#include "designer/containers/RPanelContainerDesign.h"
#include "designer/containers/RTabbedContainerDesign.h"
#include "designer/controls/RButtonDesign.h"
#include "designer/controls/RDropDownDesign.h"
#include "designer/controls/RDrumPadDesign.h"
#include "designer/controls/RExpansionBrowserDesign.h"
#include "designer/controls/RFaderDesign.h"
#include "designer/controls/RKeyboardDesign.h"
#include "designer/controls/RKnobDesign.h"
#include "designer/controls/RLabelDesign.h"
#include "designer/controls/RLedDesign.h"
#include "designer/controls/RMeterDesign.h"
#include "designer/controls/RMidiMeterDesign.h"
#include "designer/controls/RSpectrumAnalyzerDesign.h"
#include "designer/controls/RStaticImageDesign.h"
#include "designer/controls/RVUMeterDesign.h"
#include "designer/controls/RVendorButtonDesign.h"
#include "designer/controls/VisualEQDesign.h"

namespace
{
    using Creator = std::unique_ptr<DesignControl> (*) (const juce::ValueTree&, juce::MidiKeyboardState&);

    template <typename Design>
    std::unique_ptr<DesignControl> create (const juce::ValueTree& node, juce::MidiKeyboardState& keyboardState)
    {
        if constexpr (std::is_constructible_v<Design, juce::ValueTree, juce::MidiKeyboardState&>)
            return std::make_unique<Design> (node, keyboardState);
        else
            return std::make_unique<Design> (node);
    }

    const std::map<ControlType, Creator> creators
    {
        { ControlType::knob,            create<RKnobDesign> },
        { ControlType::fader,           create<RFaderDesign> },
        { ControlType::button,          create<RButtonDesign> },
        { ControlType::label,           create<RLabelDesign> },
        { ControlType::dropDown,        create<RDropDownDesign> },
        { ControlType::meter,           create<RMeterDesign> },
        { ControlType::vuMeter,         create<RVUMeterDesign> },
        { ControlType::keyboard,        create<RKeyboardDesign> },
        { ControlType::drumPad,         create<RDrumPadDesign> },
        { ControlType::midiMeter,       create<RMidiMeterDesign> },
        { ControlType::vendorButton,    create<RVendorButtonDesign> },
        { ControlType::analyzer,        create<RSpectrumAnalyzerDesign> },
        { ControlType::visualEQ,        create<VisualEQDesign> },
        { ControlType::browser,         create<RExpansionBrowserDesign> },
        { ControlType::staticImage,     create<RStaticImageDesign> },
        { ControlType::led,             create<RLedDesign> },
        { ControlType::panelContainer,  create<RPanelContainerDesign> },
        { ControlType::tabbedContainer, create<RTabbedContainerDesign> }
    };
}

std::unique_ptr<DesignControl> createDesignControl (const juce::ValueTree& node, juce::MidiKeyboardState* keyboardState)
{
    static juce::MidiKeyboardState silentKeyboard;
    const auto* kind = findControlKind (node);

    if (kind == nullptr)
        return nullptr;

    const auto found = creators.find (kind->type);
    return found != creators.end() ? found->second (node, keyboardState != nullptr ? *keyboardState : silentKeyboard) : nullptr;
}
