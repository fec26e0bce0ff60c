#pragma once

/** Moves a file or folder into the user's trash, which is made when there is none yet. False when it is still where it was. */
bool moveToTrash (const juce::File&);
