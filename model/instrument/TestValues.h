#pragma once

/*  The sound that lets every effect be heard while an interface is tested. It is only borrowed: the preset keeps the
    user's values beside it, so that they can be had back from every copy too. No undo step and no unsaved work.
*/

void writeTestValues (juce::ValueTree preset, bool switchesSynthOn);

/** In a project, an instrument or a preset: the user's values return, but for those that have been moved since. */
void removeTestValues (juce::ValueTree);

/** The same for one property of a preset. Call it before an undoable edit: undo then leads back to the user's value. */
void removeTestValue (juce::ValueTree preset, const juce::Identifier& property);

/** The user has moved it, if only to the test's own value: it stays when the test ends. */
void keepMovedValue (juce::ValueTree preset, const juce::Identifier& property);
