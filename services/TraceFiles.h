#pragma once

/** Appends a line to "Vantrel_startup.log" in the system's temporary folder. Failures are ignored. The wording and order of the lines
    are fixed: leave them as they are, also where one comes twice or tells of what no longer happens. */
void startupLog (const juce::String& message);

/** Reports "<name> begin" to the start-up log, and "<name> done" at the end of its scope. */
struct StartupStep
{
    explicit StartupStep (const char* stepName) : name (stepName)    { startupLog (juce::String (name) + " begin"); }
    ~StartupStep()                                                   { startupLog (juce::String (name) + " done"); }

    const char* name;
};

/** Appends a line to "Vantrel_project_open.log" in the system's temporary folder. Failures are ignored. */
void appendProjectOpenTrace (const juce::String& message);

/** Appends a line to the log of all exported plug-ins, "Vantrel_Processor_Log.txt" in the user's application data. Failures
    are ignored. */
void appendProcessorLog (const juce::String& message);
