#pragma once

/** Puts every picture that the interface names into the project, so that it opens on a computer without the files.

    A picture whose file is gone keeps the entry it has. Two different pictures with one name get names of their own, which
    the controls then carry. Without undo; message thread, or any thread on a copy that nobody else holds.
*/
void embedInterfaceImages (juce::ValueTree project);

/** A copy to write into a file, with the pictures and fonts that its interface uses. The project itself gets the pictures,
    since their files may be gone at the next save, but no fonts: those would shift what undo steps refer to. Message thread.
*/
juce::ValueTree createSelfContainedCopy (juce::ValueTree project);
