#include "model/IDs.h"
#include "model/visualeq/VisualEQLinking.h"
#include "plugin/EqualizerBands.h"
#include "plugin/PluginProcessor.h"

// What the controls of the interface set and show. Each position is kept with the preset, under the control's own id.

namespace
{

const juce::Identifier controlId { "id" }, controlValue { "value" };

std::optional<EqualizerBand> getEqualizerBand (int setting)
{
    if (setting < Setting::eqLowGain || setting > Setting::eqHighQ)
        return {};

    return (EqualizerBand) ((setting - Setting::eqLowGain) / 3);
}

void storePosition (juce::ValueTree preset, const juce::String& linkID, float value)
{
    if (linkID.isEmpty())
        return;

    auto stored = preset.getOrCreateChildWithName (IDs::VantrelControlValues, nullptr);
    auto entry = stored.getChildWithProperty (controlId, linkID);

    if (! entry.isValid())
    {
        entry = juce::ValueTree (IDs::Control, { { controlId, linkID } });
        stored.appendChild (entry, nullptr);
    }

    entry.setProperty (controlValue, std::isfinite (value) ? juce::jlimit (0.0, 1.0, (double) value) : 0.0, nullptr);
}

std::optional<float> findPosition (const juce::ValueTree& preset, const juce::String& linkID)
{
    const auto entry = preset.getChildWithName (IDs::VantrelControlValues).getChildWithProperty (controlId, linkID);

    if (linkID.isEmpty() || ! entry.isValid())
        return {};

    const auto value = (float) entry[controlValue];
    return std::isfinite (value) ? juce::jlimit (0.0f, 1.0f, value) : 0.0f;
}

/** A setting has one value: what other controls of it have stored no longer holds. */
void forgetPositionsOf (int setting, const juce::ValueTree& preset)
{
    auto stored = preset.getChildWithName (IDs::VantrelControlValues);

    for (int i = stored.getNumChildren(); --i >= 0;)
        if (const auto id = stored.getChild (i)[controlId].toString(); ! Vantrel::VisualEQLinking::isLinkID (id) && findSetting (id) == setting)
            stored.removeChild (i, nullptr);
}

} // namespace

void ExportedPluginProcessor::setParameterValue (const juce::String& linkID, float value)
{
    const juce::ScopedLock noHostReads (sessionLock);
    ++valueRevision;
    markSessionChanged();

    if (Vantrel::VisualEQLinking::isLinkID (linkID))
    {
        if (Vantrel::VisualEQLinking::setControlValue (currentPresetState, linkID, value))
            fxProcessor.applyVisualEQState (currentPresetState);
        else
            storePosition (currentPresetState, linkID, value);

        ++stateRevision;
        return;
    }

    const auto index = findSetting (linkID);

    if (index < 0)
    {
        storePosition (currentPresetState, linkID, value);
        return;
    }

    change (index, getSetting (index).fromControl (value));

    if (index == Setting::delayTime)
        change (Setting::delaySync, 0.0);
    else if (index == Setting::delayDivision)
        change (Setting::delaySync, 1.0);

    if (value >= 0.0f && value <= 1.0f)
        storePosition (currentPresetState, linkID, value); // rounded and limited settings give it back as it was
}

void ExportedPluginProcessor::change (int index, double value)
{
    forgetPositionsOf (index, currentPresetState);

    if (index < Setting::numSounding)
        fxProcessor.set ((Setting::Index) index, value);

    getSetting (index).write (currentPresetState, value);

    if (const auto band = getEqualizerBand (index))
    {
        showInVisualEQ (currentPresetState, *band, getSetting (index).property);
        fxProcessor.applyVisualEQState (currentPresetState);
        ++stateRevision;
    }
}

float ExportedPluginProcessor::getParameterValue (const juce::String& linkID, float defaultValue) const
{
    if (const auto position = findPosition (currentPresetState, linkID))
        return *position;

    if (Vantrel::VisualEQLinking::isLinkID (linkID))
    {
        const juce::ScopedLock noHostReads (sessionLock); // a band that is asked for is added
        return Vantrel::VisualEQLinking::getControlValue (currentPresetState, linkID);
    }

    const auto index = findSetting (linkID);

    if (index < 0)
        return juce::jlimit (0.0f, 1.0f, defaultValue);

    const auto& setting = getSetting (index);
    return setting.toControl (index < Setting::numSounding ? fxProcessor.get ((Setting::Index) index) : setting.read (currentPresetState));
}
