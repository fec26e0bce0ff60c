#pragma once

#include "library/expansions/Expansion.h"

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

    /** Null when the pack can't be written. */
    Expansion* createExpansion (const juce::String& name, const juce::String& author, const juce::String& version,
                                const juce::String& description, const juce::String& pluginId,
                                const juce::String& productId, const juce::String& marketplaceUrl);

    /** Deletes the pack's folder too. */
    bool deleteExpansion (int index);

    void selectExpansion (int index);

    void addListener (Listener* listener)       { listeners.add (listener); }
    void removeListener (Listener* listener)    { listeners.remove (listener); }

private:
    juce::ListenerList<Listener> listeners;

    JUCE_DECLARE_NON_COPYABLE (ExpansionManager)
};
