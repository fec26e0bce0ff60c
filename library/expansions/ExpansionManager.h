#pragma once

#include "library/expansions/Expansion.h"

class UnpackedPackage;
namespace vantrel { class ZipBuilder; }

/** The packs installed in one folder, and which of them is selected. Message thread.
    A pack's pointer is good until the next rescan or until the pack is deleted.
*/
class ExpansionManager
{
public:
    struct Listener
    {
        virtual ~Listener() = default;
        virtual void expansionListChanged() {}
        virtual void expansionLoaded (int /*index*/) {}
    };

    ExpansionManager() = default;
    ~ExpansionManager();

    juce::File expansionsFolder; // set by the owner before the first rescan
    juce::OwnedArray<Expansion> expansions;
    int selectedIndex = -1; // may name no pack after a rescan

    /** Listeners hear nothing when the folder is missing; whoever calls this looks at the list again. */
    void rescan();

    int getNumExpansions() const             { return expansions.size(); }
    Expansion* getExpansion (int index) const    { return expansions[index]; }

    /** The position of the pack with that uuid, of several the one of that version, then the one in that folder. Without a
        uuid only the folder counts. -1 when there is none. */
    int findExpansion (const juce::String& folderName, const juce::String& uuid, const juce::String& version = {}) const;

    /** Null when the pack can't be written. */
    Expansion* createExpansion (const juce::String& name, const juce::String& author, const juce::String& version,
                                const juce::String& description, const juce::String& pluginId,
                                const juce::String& productId, const juce::String& marketplaceUrl);

    /** Deletes the pack's folder too. */
    bool deleteExpansion (int index);

    void selectExpansion (int index);

    // Packages: a pack's folder as one zip file. After a failure errorText, if there is one, says why.

    /** Installs the pack beside those that are there, scans anew and selects it. A package may come from anybody: null
        leaves nothing of it behind. */
    Expansion* importExpansionPackage (const juce::File& package, juce::String* errorText);

    /** The second half of that, which takes no time. */
    Expansion* install (const UnpackedPackage&, juce::String* errorText);

    /** The file gets the extension .vnexp unless it is .zip. An old one stays when the new one can't be written. */
    bool exportExpansionPackage (int index, const juce::File& target, juce::String* errorText) const;

    /** The same on any thread, with a copy of the pack that only it uses. Progress goes from 0 to 1. */
    static bool writePackage (const Expansion&, const juce::File& target, juce::String* errorText, double* progress = nullptr,
                              const std::function<bool()>& shouldStop = {});

    /** Where a package's pack lies: the folder itself or one in it. */
    static juce::File findExpansionFolderIn (const juce::File& folder);

    void addListener (Listener* listener)       { listeners.add (listener); }
    void removeListener (Listener* listener)    { listeners.remove (listener); }

private:
    static juce::String sanitisePackageRootName (const juce::String& name);
    juce::File getUniqueExpansionFolder (const juce::String& name) const;

    /** False when there is a link among the files: no import would take it. */
    static bool addDirectoryToZip (vantrel::ZipBuilder&, const juce::File& base, const juce::File& current, const juce::String& rootName);

    /** Describes the pack for its listing in the marketplace. */
    static void writeCobaltForgeMetadataSidecar (const Expansion&, const juce::File& package);

    juce::ListenerList<Listener> listeners;

    JUCE_DECLARE_NON_COPYABLE (ExpansionManager)
};
