#pragma once

/** For a tree that others get: in the node and below, paths shrink to file names, and what only the author's computer can use
    goes. */
void removeTracesOfAuthor (juce::ValueTree);
