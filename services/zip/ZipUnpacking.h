#pragma once

/** Unpacks a zip archive that may come from anybody into an existing folder. Any thread.

    True only when every file has come out whole. Nothing is written when an entry is a link or leads out of the folder,
    or when the disk has no room for it all. After a failure the folder may hold a part: it is the caller's to delete.
*/
bool unpackZip (const juce::File& archive, const juce::File& folder, const std::function<bool()>& shouldStop = {});

/** Whether the folder's disk has no room for what the archive holds: for a message, after unpacking has failed. */
bool isZipTooLarge (const juce::File& archive, const juce::File& folder);
