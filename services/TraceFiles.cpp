#include "services/TraceFiles.h"

static void appendLine (const char* fileName, const juce::String& line)
{
    juce::FileOutputStream stream { juce::File::getSpecialLocation (juce::File::tempDirectory).getChildFile (fileName) };

    if (stream.openedOk())
        stream << line + "\r\n";
}

void startupLog (const juce::String& message)
{
    appendLine ("Vantrel_startup.log", juce::Time::getCurrentTime().toString (true, true, true, false) + " " + message);
}

void appendProjectOpenTrace (const juce::String& message)
{
    appendLine ("Vantrel_project_open.log", juce::Time::getCurrentTime().toString (true, true) + " - " + message);
}
