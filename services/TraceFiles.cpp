/*
 * Appends time-stamped lines to three log files, two in the temporary folder and one in the user's
 * application data. Each public function builds its line and path and passes them to appendLine,
 * which opens and closes the file for every line.
 */
#include "services/TraceFiles.h"

static void appendLine (const juce::File& file, const juce::String& line)
{
    // Checked before writing, so a file can exceed the limit by its last line before it starts
    // afresh.
    if (constexpr int largestSize = 1000000; file.getSize() > largestSize)
        file.deleteFile(); // nobody else trims it

    juce::FileOutputStream stream { file };

    if (stream.openedOk())
        stream << line + "\r\n";
}

static juce::File getTemporaryFile (const char* name)
{
    return juce::File::getSpecialLocation (juce::File::tempDirectory).getChildFile (name);
}

void startupLog (const juce::String& message)
{
    appendLine (getTemporaryFile ("Vantrel_startup.log"), juce::Time::getCurrentTime().toString (true, true, true, false) + " " + message);
}

void appendProjectOpenTrace (const juce::String& message)
{
    appendLine (getTemporaryFile ("Vantrel_project_open.log"), juce::Time::getCurrentTime().toString (true, true) + " - " + message);
}

void appendProcessorLog (const juce::String& message)
{
    const auto folder = juce::File::getSpecialLocation (juce::File::userApplicationDataDirectory).getChildFile ("Feldmark/Vantrel/Logs");
    folder.createDirectory();
    appendLine (folder.getChildFile ("Vantrel_Processor_Log.txt"), juce::Time::getCurrentTime().toString (true, true) + ": " + message);
}
