#include "engine/EngineSnapshot.h"

static bool comesBefore (const EngineSnapshot::Place& place, const SampleValues* values) noexcept
{
    return std::less<>() (place.values, values);
}

void EngineSnapshot::indexZones()
{
    for (const auto& layer : layers)
        for (const auto& zone : layer.zones)
            places.push_back ({ zone.values.get(), &layer, &zone });

    std::sort (places.begin(), places.end(), [] (const Place& a, const Place& b) { return comesBefore (a, b.values); });
}

const EngineSnapshot::Place* EngineSnapshot::find (const SampleValues& values) const noexcept
{
    const auto place = std::lower_bound (places.begin(), places.end(), &values, comesBefore);
    return place != places.end() && place->values == &values ? &*place : nullptr;
}
