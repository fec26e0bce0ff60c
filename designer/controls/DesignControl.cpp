#include "designer/controls/DesignControl.h"
#include "designer/controls/RKnobDesign.h"
#include "model/ControlKinds.h"

std::unique_ptr<DesignControl> createDesignControl (const juce::ValueTree& node, juce::MidiKeyboardState* keyboardState)
{
    const auto* kind = findControlKind (node);

    if (kind == nullptr)
        return nullptr;

    switch (kind->type)
    {
        case ControlType::knob:    return std::make_unique<RKnobDesign> (node);
        default:                   return nullptr;
    }
}
