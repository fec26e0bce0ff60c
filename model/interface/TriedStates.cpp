#include "model/interface/TriedStates.h"

#include "model/IDs.h"
#include "model/interface/ControlKinds.h"
#include "services/AutomaticChange.h"

namespace
{
    /** Holds the state; an empty text when the control had none. */
    const juce::Identifier& getNote()
    {
        static const juce::Identifier note ("stateBeforeTest");
        return note;
    }

    /** Null for controls that only show or set a value. */
    juce::Identifier getStateProperty (const juce::ValueTree& node)
    {
        const auto* kind = findControlKind (node);

        if (kind == nullptr)
            return {};

        switch (kind->type)
        {
            case ControlType::browser:
            case ControlType::panelContainer:     return IDs::visible;
            case ControlType::tabbedContainer:    return IDs::activeTabIndex;
            case ControlType::button:
            case ControlType::label:
            case ControlType::staticImage:        return IDs::toggleState;
            default:                              return {};
        }
    }
}

void noteStates (const juce::ValueTree& gui)
{
    const AutomaticChange trying;

    for (auto control : gui)
        if (const auto property = getStateProperty (control); property.isValid() && ! control.hasProperty (getNote()))
            control.setProperty (getNote(), control.getProperty (property, ""), nullptr);
}

void returnToNotedStates (const juce::ValueTree& gui)
{
    const AutomaticChange returning;

    for (auto control : gui)
    {
        if (! control.hasProperty (getNote()))
            continue;

        const auto state = control[getNote()];
        control.removeProperty (getNote(), nullptr);

        if (state.toString().isEmpty())
            control.removeProperty (getStateProperty (control), nullptr);
        else
            control.setProperty (getStateProperty (control), state, nullptr);
    }
}

void dropNotedState (juce::ValueTree control, const juce::Identifier& editedProperty)
{
    if (control.hasProperty (getNote()) && editedProperty == getStateProperty (control))
        control.removeProperty (getNote(), nullptr);
}
