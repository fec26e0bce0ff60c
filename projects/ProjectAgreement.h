#pragma once

/** The licence agreement that the project's installers show; empty when it has none. */
juce::String getProjectAgreement (const juce::ValueTree& project);

/** Without undo. An empty text changes nothing, and false comes back. */
bool setProjectAgreement (juce::ValueTree project, const juce::String& text);
