#include "app/links/PickedParameter.h"

namespace
{
    struct Row
    {
        const char* first;
        const char* second;     // null when any or none will do
        int numParts;           // at least
        const char* linkID;
        int numPartsAppended;
    };

    // the first row that fits counts
    constexpr Row rows[]
    {
        { "on", nullptr, 1, "veq:on", 0 },
        { "enabled", nullptr, 1, "veq:on", 0 },
        { "display", nullptr, 1, "veq:display", 0 },
        { "mode", nullptr, 1, "veq:display", 0 },
        { "spectrum", "opacity", 2, "veq:spectrumOpacity", 0 },
        { "spectrum", nullptr, 1, "veq:spectrum", 0 },
        { "pre", nullptr, 1, "veq:pre", 0 },
        { "post", nullptr, 1, "veq:post", 0 },
        { "spectrogram", nullptr, 1, "veq:spectrogram", 0 },
        { "glow", "intensity", 2, "veq:glowIntensity", 0 },
        { "glow", nullptr, 1, "veq:glow", 0 },
        { "dynamic", nullptr, 2, "veq:dynamic", 1 },
        { "mb", "bands", 2, "veq:mb:bands", 0 },
        { "mb", "xover", 3, "veq:mb:xover", 1 },
        { "transient", nullptr, 2, "veq:transient", 1 },
        { "graphic", nullptr, 2, "veq:graphic", 1 },
        { "band", nullptr, 3, "veq:band", 2 }
    };
}

juce::String getLinkIDForPickedKey (const juce::String& key)
{
    if (! key.startsWithIgnoreCase ("veq_"))
        return key;

    const auto rest = key.substring (4);
    auto parts = juce::StringArray::fromTokens (rest, "_", {});
    parts.trim();
    parts.removeEmptyStrings();

    if (parts.isEmpty())
        return {};

    for (const auto& row : rows)
    {
        if (parts.size() < row.numParts || ! parts[0].equalsIgnoreCase (row.first)
            || (row.second != nullptr && ! parts[1].equalsIgnoreCase (row.second)))
            continue;

        juce::String linkID (row.linkID);

        for (int i = row.numParts - row.numPartsAppended; i < row.numParts; ++i)
            linkID << ":" << parts[i];

        return linkID;
    }

    return rest;
}
