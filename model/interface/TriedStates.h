#pragma once

#include <juce_data_structures/juce_data_structures.h>

/** Trying an interface out opens its browsers, panels and tabs and switches its buttons. Each such control first gets a note
    of its state, so that a copy that is saved meanwhile can go back to it as well. None of this is undoable.
*/
void noteStates (const juce::ValueTree& gui);

/** Every control that has a note goes back to it. */
void returnToNotedStates (const juce::ValueTree& gui);

/** For an edit of the user's own, which stays. */
void dropNotedState (juce::ValueTree control, const juce::Identifier& editedProperty);
