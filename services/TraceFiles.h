#pragma once

/** Appends a line to "Vantrel_startup.log" in the system's temporary folder. Failures are ignored. */
void startupLog (const juce::String& message);

/** Appends a line to "Vantrel_project_open.log" in the system's temporary folder. Failures are ignored. */
void appendProjectOpenTrace (const juce::String& message);
