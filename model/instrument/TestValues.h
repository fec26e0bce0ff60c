#pragma once

/*  The sound that lets every effect be heard while an interface is tested. It is only borrowed: the preset keeps the
    user's values beside it, so that they can be had back from every copy too. No undo step and no unsaved work.
*/

void writeTestValues (juce::ValueTree preset, bool switchesSynthOn);

/** In a project, an instrument or a preset: what still is a test value returns to the user's. What the user has set
    since stays.
*/
void removeTestValues (juce::ValueTree);

/** The same for one property of a preset. Call it before an undoable edit: undo then leads back to the user's value. */
void removeTestValue (juce::ValueTree preset, const juce::Identifier& property);
