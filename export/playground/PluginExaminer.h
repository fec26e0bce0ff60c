#pragma once

/** To learn what a plug-in file holds, its code must run. That happens in a second run of this program, which may crash
    or hang without costing the user's work. */
struct ExaminedFile
{
    juce::Array<juce::PluginDescription> types;
    juce::String error; // why there are none
    bool wasStopped = false;
};

/** Waits for the answer, so not for the message thread. */
ExaminedFile examinePluginFile (const juce::File&, int timeoutMs, const std::function<bool()>& shouldStop);

/** Followed by the plug-in's file and the one for the answer. */
inline constexpr auto pluginExaminerOption = "--examine-plugin";

/** The first thing to call in a program that examines files, on its message thread. When these are the arguments of such a
    second run, it answers and ends the process. */
void answerIfRunAsPluginExaminer (const juce::StringArray& arguments);
