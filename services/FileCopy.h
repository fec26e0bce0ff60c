#pragma once

/** Copies that notice a full disk and can be stopped halfway. What they have written by then stays. Any thread. */

bool copyStream (juce::InputStream& source, const juce::File& target, const std::function<bool()>& shouldStop = {});

/** Keeps the right to execute. */
bool copyFile (const juce::File& source, const juce::File& target, const std::function<bool()>& shouldStop = {});

/** A folder with all that is in it, or a single file, to where nothing is yet. Links are followed. */
bool copyBundle (const juce::File& source, const juce::File& target, const std::function<bool()>& shouldStop = {});

/** Leaves an older file in its place until the copy is whole. */
bool replaceWithCopy (const juce::File& source, const juce::File& target, const std::function<bool()>& shouldStop = {});

/** For the message after a write that failed there, before anything is cleaned up. */
bool isDiskFull (const juce::File& place);
