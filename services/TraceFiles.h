#pragma once

/** Appends a line to "Vantrel_startup.log" in the system's temporary folder. Failures are ignored. */
void startupLog (const juce::String& message);

/** Appends a line to "Vantrel_project_open.log" in the system's temporary folder. Failures are ignored. */
void appendProjectOpenTrace (const juce::String& message);

/** Appends a line to the log of all exported plug-ins, "Vantrel_Processor_Log.txt" in the user's application data. Failures
    are ignored. */
void appendProcessorLog (const juce::String& message);
