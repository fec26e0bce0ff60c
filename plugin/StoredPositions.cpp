#include "plugin/StoredPositions.h"

#include "model/IDs.h"

static const juce::Identifier controlId { "id" }, controlValue { "value" };

static float limit (float position)    { return std::isfinite (position) ? juce::jlimit (0.0f, 1.0f, position) : 0.0f; }

void StoredPositions::store (juce::ValueTree preset, const juce::String& linkID, float position)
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

    entry.setProperty (controlValue, (double) limit (position), nullptr);
}

std::optional<float> StoredPositions::find (const juce::ValueTree& preset, const juce::String& linkID)
{
    const auto entry = preset.getChildWithName (IDs::VantrelControlValues).getChildWithProperty (controlId, linkID);

    if (linkID.isEmpty() || ! entry.isValid())
        return {};

    return limit (entry[controlValue]);
}
