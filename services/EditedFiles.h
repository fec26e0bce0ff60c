#pragma once

#include "services/FileVersion.h"

#include <map>

/** Files, in the versions that the program has of them. */
using FileVersions = std::map<juce::File, FileVersion>;

/** Those of the files that were written since, in their new versions. One that somebody is still writing comes once it is whole;
    until then this waits. For a thread of its own: on a slow disk a thousand files take seconds.
*/
FileVersions findEditedFiles (const FileVersions& known, const std::function<bool()>& shouldStop);
