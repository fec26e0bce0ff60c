#pragma once

/** One expansion pack: a folder with presets, their samples and, if it likes, a whole interface.
    The record doesn't watch its folder. Message thread.
*/
struct Expansion
{
    juce::String name, author, version, description, uuid, compatiblePluginId, productId, marketplaceUrl;
    juce::File folder;
    juce::ValueTree metadata; // the whole manifest; what we don't know in it stays and is written back
    bool valid = false;

    bool loadFromFolder (const juce::File& packFolder);

    juce::File getPresetsFolder() const    { return folder.getChildFile ("Presets"); }
    juce::File getSamplesFolder() const    { return folder.getChildFile ("Samples"); }
    juce::File getImagesFolder() const     { return folder.getChildFile ("GUI/Images"); }
    juce::File getSkinFile() const         { return folder.getChildFile ("GUI/skin.xml"); }

    /** Sorted by name. */
    juce::Array<juce::File> getPresetFiles() const;
    juce::StringArray getPresetNames() const; // one for each file, also for those that can't be read
    juce::ValueTree loadPreset (const juce::File& file) const;
    std::vector<juce::ValueTree> loadAllPresets() const;

    /** As large as a card shows it; invalid when there is none. Decoded when it is first asked for: plug-ins read all their packs at
        each start, and most never show them. */
    juce::Image getBanner() const;

    bool hasGUISkin() const;
    juce::ValueTree loadGUISkin() const;

    bool saveMetadata() const;
    bool saveBanner (const juce::Image& image);
    bool savePreset (const juce::ValueTree& tree, const juce::String& fileName) const;
    bool saveGUISkin (const juce::ValueTree& tree) const;

    /** These return the pack's own copy; the empty File when none can be made. A file that the pack has already isn't copied
        again. A sample's name tells what is in it, as songs keep it; of several pictures with one name, the later ones get a
        number. */
    juce::File copySampleToExpansion (const juce::File& source) const;
    juce::File copyImageToExpansion (const juce::File& source) const;

    /** Changes the manifest too. The folder keeps its name. */
    void updateDetails (const juce::String& newName, const juce::String& newAuthor, const juce::String& newVersion,
                        const juce::String& newDescription, const juce::String& newPluginId,
                        const juce::String& newProductId, const juce::String& newMarketplaceUrl);

    /** Makes a new pack folder, under a free name, with its manifest. */
    static juce::File createExpansionFolder (const juce::File& parent,
                                             const juce::String& name, const juce::String& author, const juce::String& version,
                                             const juce::String& description, const juce::String& pluginId,
                                             const juce::String& productId, const juce::String& marketplaceUrl);

    /** A pack's or preset's name as the name of a file or folder. */
    static juce::String getSafeFileName (const juce::String& name);

    /** The folder for a new pack of that name: "Pads", "Pads 2", "Pads 3"... It isn't made yet. */
    static juce::File getFreeFolder (const juce::File& parent, const juce::String& name);

private:
    mutable std::optional<juce::Image> banner;
};
