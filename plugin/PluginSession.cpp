#include "model/IDs.h"
#include "plugin/PluginProcessor.h"
#include "services/TextDecoding.h"
#include "services/TreeFiles.h"

// What the host keeps of the plug-in. Hosts ask on any thread, also while the message thread waits for that very thread,
// so nothing here may wait for the message thread.

static const juce::Identifier sessionType { "SESSION" }, embeddedIndexId { "embeddedPresetIndex" }, expansionId { "expansion" };

/** The place of that one of the pack's files that can be read. */
static int findReadablePreset (const Expansion& pack, int index)
{
    const auto files = pack.getPresetFiles();

    for (int i = 0; i < files.size(); ++i)
        if (pack.loadPreset (files[i]).isValid() && --index < 0)
            return i;

    return -1;
}

void ExportedPluginProcessor::getStateInformation (juce::MemoryBlock& data)
{
    juce::MemoryOutputStream stream (data, false);
    writeValueTree (copySession(), stream);
}

juce::ValueTree ExportedPluginProcessor::copySession() const
{
    const juce::ScopedLock nothingChanges (sessionLock);

    if (openedSession.isValid())
        return openedSession.createCopy();

    juce::ValueTree session { sessionType, { { embeddedIndexId, currentEmbeddedPresetIndex } }, { currentPresetState.createCopy() } };

    if (expansionFolderName.isNotEmpty())
        session.setProperty (expansionId, expansionFolderName, nullptr);

    return session;
}

void ExportedPluginProcessor::setStateInformation (const void* data, int size)
{
    const auto session = parseValueTree (decodeText (data, (size_t) juce::jmax (0, size)));

    if (! session.hasType (sessionType) || session.getNumChildren() == 0)
        return;

    {
        const juce::ScopedLock nothingChanges (sessionLock);
        openedSession = session;
        hasSessionChanged = false; // the host has just opened it
        sound->load (session.getChild (0));
    }

    if (! juce::MessageManager::existsAndIsLockedByCurrentThread())
        return triggerAsyncUpdate();

    takeOpenedSession();
    freeOldSound();
}

void ExportedPluginProcessor::takeOpenedSession()
{
    const auto session = [this] { const juce::ScopedLock nothingChanges (sessionLock); return openedSession; }();

    if (! session.isValid())
        return;

    selectExpansionOfSession (session[expansionId].toString());
    const juce::ScopedLock nothingChanges (sessionLock);

    if (openedSession != session)
        return; // a newer one is on its way

    auto preset = std::exchange (openedSession, {}).getChild (0).createCopy();

    int embeddedIndex = session.getProperty (embeddedIndexId, -1);

    // A loaded pack's presets once stood in place of the plug-in's own
    if (const auto* pack = expansionManager.getExpansion (currentExpansionIndex);
        pack != nullptr && embeddedIndex >= 0 && ! pack->getPresetFiles().isEmpty())
    {
        preset.setProperty (IDs::presetSource, "EXPANSION", nullptr)
              .setProperty (IDs::presetExpansionIndex, currentExpansionIndex, nullptr)
              .setProperty (IDs::presetExpansionPresetIndex, findReadablePreset (*pack, embeddedIndex), nullptr);
        embeddedIndex = -1;
    }

    if (preset.hasProperty (IDs::presetExpansionIndex))
        preset.setProperty (IDs::presetExpansionIndex, currentExpansionIndex, nullptr);

    takeAsCurrent (preset, embeddedIndex); // loading it again would cut its first notes
}

/** Under the session lock. */
juce::ValueTree ExportedPluginProcessor::getSoundingPreset() const
{
    return openedSession.isValid() ? openedSession.getChild (0) : currentPresetState;
}

void ExportedPluginProcessor::selectExpansionOfSession (const juce::String& folderName)
{
    if (folderName != expansionFolderName)
        takeExpansion (expansionManager.findExpansion (folderName, {}));
}

//==============================================================================
/** The host is told afterwards, as it may ask for the state at once, and once for many changes. */
void ExportedPluginProcessor::markSessionChanged()
{
    if (! hasSessionChanged.exchange (true))
        triggerAsyncUpdate();
}

void ExportedPluginProcessor::handleAsyncUpdate()
{
    takeOpenedSession();

    if (hasSessionChanged.exchange (false))
        updateHostDisplay (ChangeDetails().withNonParameterStateChanged (true));

    freeOldSound();
}

/** What it needed goes when its last note has ended. No timer runs otherwise: many hosts crash when a plug-in goes while
    one of its messages is on its way. */
void ExportedPluginProcessor::freeOldSound()
{
    if (followAudioThread())
        startTimer (500);
}
