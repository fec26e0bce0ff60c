#pragma once

/** A log kept in memory, for the user to copy. Any thread, but for copyToClipboard. */
class RMemoryLog
{
public:
    void message (const juce::String& title, const juce::String& text);
    void clear();
    juce::String getText() const;

    /** Message thread. */
    void copyToClipboard() const;

private:
    juce::CriticalSection lock;
    juce::String log;
};
