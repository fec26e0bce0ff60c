#include "services/RMemoryLog.h"

void RMemoryLog::message (const juce::String& title, const juce::String& text)
{
    const auto now = juce::Time::getCurrentTime().toString (true, true, true, true);

    const juce::ScopedLock scopedLock { lock };
    log << now << " <" << title << "> " << text << "\n";
}

void RMemoryLog::clear()
{
    const juce::ScopedLock scopedLock { lock };
    log.clear();
}

juce::String RMemoryLog::getText() const
{
    const juce::ScopedLock scopedLock { lock };
    return log;
}

void RMemoryLog::copyToClipboard() const
{
    juce::SystemClipboard::copyTextToClipboard (getText());
}
