#pragma once

#include "export/ExportJob.h"

/** The plug-in's name as the first part of its files' names. */
juce::String getExportFileName (const juce::String& pluginName);

/** The bundles of this name, in the chosen folder and where hosts look for plug-ins, that another project was exported
    to: this export would replace them. */
juce::Array<juce::File> findBundlesOfOtherProjects (const ExportContext&, const ExportPlatform&);

/** Makes the chosen folder ready: creates it and sets aside what an earlier export of the same plug-in left there, until
    one of the next two is called. Where that would take other files along, nothing changes and false comes back. */
bool prepareDestinationForExport (const ExportContext&, const ExportPlatform&, juce::String& errorText);

/** Takes back what a cancelled or failed export has put into the folder since it was made ready: all is as it was. */
void removeUnfinishedExport (const ExportContext&);

/** Deletes what was set aside. */
void removeReplacedExport (const ExportContext&);

/** Deletes a file, or a folder with all that is in it; links are not followed. True when nothing is there any more. */
bool removeExistingExportItem (const juce::File& item, const juce::String& label, juce::String& errorText);

/** Makes room for a new file or folder. The older one waits beside it, hidden, for one of the next two. */
bool setAside (const juce::File& item, juce::String& errorText);
void bringBackOlder (const juce::File& item);
void deleteOlder (const juce::File& item);

/** Puts new files and folders in the place of older ones, which come back unless keep() is called. */
class Replacements
{
public:
    Replacements() = default;
    ~Replacements()    { undo(); }

    bool makeRoom (const juce::File& target, juce::String& errorText);

    /** Moves the new one there as well. */
    bool put (const juce::File& newItem, const juce::File& target, juce::String& errorText);

    void keep();
    void undo();

private:
    struct Place
    {
        juce::File target;
        bool hasOlder;
    };

    std::vector<Place> places;

    JUCE_DECLARE_NON_COPYABLE (Replacements)
};
