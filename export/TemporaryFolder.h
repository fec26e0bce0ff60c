#pragma once

/** A folder of its own in the system's temporary one, deleted with all that is in it. It is made by whoever writes there. */
struct TemporaryFolder
{
    TemporaryFolder() = default;
    ~TemporaryFolder()    { folder.deleteRecursively(); }

    const juce::File folder = juce::File::createTempFile ("VantrelExport");

    JUCE_DECLARE_NON_COPYABLE (TemporaryFolder)
};
