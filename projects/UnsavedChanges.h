#pragma once

/** Whether a change of the live project is work that the user would miss. Selecting a control or playing with it isn't. */
bool isUnsavedWork (const juce::ValueTree& changedNode, const juce::Identifier& property);

/** The same for a child that was added, removed or moved. */
bool isUnsavedWork (const juce::ValueTree& parent, const juce::ValueTree& child);
