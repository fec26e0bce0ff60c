/*
 * Builds what tests of packs and archives start from, and lists what they leave behind.
 * addTestPack goes through the manager and the pack's own saving, createTestZip turns a list of
 * entries into an archive in memory, and listEverything makes one string of a folder so that a
 * test can compare it in one step.
 */
#pragma once

#include "library/expansions/ExpansionManager.h"
#include "model/IDs.h"
#include "services/zip/ZipBuilder.h"

/** Installs a pack whose presets have these names and nothing else. */
inline Expansion& addTestPack (ExpansionManager& manager, const juce::String& name, const juce::StringArray& presetNames,
                               const juce::ValueTree& skin = {})
{
    /* The name must be one the manager can create a pack for, as the result is dereferenced at
       once. */
    auto& pack = *manager.createExpansion (name, "Ann", "1.0", "Soft and wide", {}, {}, {});

    for (const auto& presetName : presetNames)
        pack.savePreset ({ IDs::PRESET, { { IDs::presetName, presetName } } }, presetName);

    if (skin.isValid())
        pack.saveGUISkin (skin);

    return pack;
}

/* One entry of a test archive. Text ends at its first zero byte, since strlen measures it; content
   with zeros needs the constructor that takes a block. */
struct TestZipEntry
{
    TestZipEntry (juce::String entryPath, juce::MemoryBlock bytes) : path (std::move (entryPath)), data (std::move (bytes)) {}

    TestZipEntry (juce::String entryPath, const char* text, juce::uint32 unixMode = 0644)
        : path (std::move (entryPath)), data (text, std::strlen (text)), mode (unixMode) {}

    juce::String path;
    juce::MemoryBlock data;
    juce::uint32 mode = 0644;
};

/** An archive with whatever entries its maker likes. */
inline juce::MemoryBlock createTestZip (const std::vector<TestZipEntry>& entries, int compressionLevel = 9)
{
    vantrel::ZipBuilder zip;

    /* Zip keeps Unix permissions in the upper 16 bits of the attributes: 0644 is 0x1a4 and becomes
       0x1a40000. */
    for (const auto& entry : entries)
        zip.addEntry (std::make_unique<juce::MemoryInputStream> (entry.data, true), compressionLevel, entry.path, {}, entry.mode << 16);

    juce::MemoryOutputStream stream;
    zip.writeToStream (stream);
    return stream.getMemoryBlock();
}

/** The paths of all files and folders below, in order. */
inline juce::String listEverything (const juce::File& folder, const juce::File& leftOut = {})
{
    juce::StringArray paths;

    /* A linked folder is listed but not entered. With the default leftOut nothing is skipped;
       otherwise the given folder goes with all its content. */
    for (const auto& file : folder.findChildFiles (juce::File::findFilesAndDirectories, true, "*", juce::File::FollowSymlinks::no))
        if (file != leftOut && ! file.isAChildOf (leftOut))
            paths.add (file.getRelativePathFrom (folder));

    /* File systems list in different orders, so sorting makes the string comparable. */
    paths.sort (false);
    return paths.joinIntoString (",");
}
