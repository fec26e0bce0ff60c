#include "engine/LayerArpeggiators.h"

#include "engine/ArpeggiatorSettings.h"

namespace
{
    constexpr size_t roomForEvents = 1 << 16; // bytes

    const PresetValues* findActive (const EngineSnapshot::Layer& layer) noexcept
    {
        for (const auto& module : layer.arpeggiators)
            if (module->arpEnabled.load (std::memory_order_relaxed))
                return module.get();

        return nullptr;
    }
}

void LayerArpeggiators::prepare (double sampleRate, int blockSize)
{
    rate = sampleRate;
    maximumBlockSize = blockSize;
    keysInRange.ensureSize (roomForEvents);

    for (auto& line : lines)
    {
        line.notes.ensureSize (roomForEvents);
        line.layer = nullptr; // the next block prepares those that still run
    }

    reset();
}

void LayerArpeggiators::reset() noexcept
{
    for (auto& line : lines)
        line.arpeggiator.reset();

    keyboard.reset();
    clearNotes();
}

void LayerArpeggiators::clearNotes() noexcept
{
    for (auto& line : lines)
    {
        line.notes.clear();
        line.hasBegun = line.hasEnded = false;
    }
}

void LayerArpeggiators::process (const EngineSnapshot* snapshot, const juce::MidiBuffer& keys, int numSamples,
                                 bool hasCommonArpeggio) noexcept
{
    clearNotes();

    for (auto& line : lines)
        line.isWanted = false;

    for (size_t i = 0; snapshot != nullptr && i < snapshot->layers.size(); ++i)
    {
        const auto& layer = snapshot->layers[i];

        if (const auto* module = findActive (layer))
        {
            run (layer, *module, keys, numSamples);
        }
        else if (auto* line = find (layer.values.get()); line != nullptr && line->arpeggiator.holdsKeys() && ! hasCommonArpeggio)
        {
            line->isWanted = true;
            line->isRunning = false;
            line->arpeggiator.playOut (keys, line->notes);
        }
    }

    for (auto& line : lines)
    {
        if (line.layer != nullptr && ! line.isWanted)
        {
            line.layer = nullptr;
            line.hasEnded = true;
        }
    }

    keyboard.listen (keys);
}

void LayerArpeggiators::run (const EngineSnapshot::Layer& layer, const PresetValues& module, const juce::MidiBuffer& keys,
                             int numSamples) noexcept
{
    auto* line = find (layer.values.get());

    if (line == nullptr)
    {
        line = find (nullptr);

        if (line == nullptr)
            return;

        line->layer = layer.values.get();
        line->isRunning = false;
        line->arpeggiator.prepare (rate, maximumBlockSize);
        line->arpeggiator.reset();
    }

    line->isWanted = true;
    line->hasBegun = ! std::exchange (line->isRunning, true);

    if (line->hasBegun)
        line->arpeggiator.takeKeysFrom (keyboard, layer.values->keyStart, layer.values->keyEnd);

    auto settings = readModuleArpeggiatorSettings (module);
    settings.enabled = true; // it may have been switched off this very moment: then it ends with the next block
    line->arpeggiator.setSettings (settings);
    takeKeysInRange (keys, *layer.values);
    line->arpeggiator.process (keysInRange, line->notes, numSamples);
}

void LayerArpeggiators::takeKeysInRange (const juce::MidiBuffer& keys, const LayerValues& layer) noexcept
{
    const auto lowest = layer.keyStart.load (std::memory_order_relaxed), highest = layer.keyEnd.load (std::memory_order_relaxed);
    keysInRange.clear();

    for (const auto event : keys)
    {
        const auto isPressed = Arpeggiator::isPress (event);

        if (event.numBytes <= 3 && (! isPressed || (lowest <= event.data[1] && event.data[1] <= highest)))
            keysInRange.addEvent (event.data, event.numBytes, event.samplePosition);
    }
}

bool LayerArpeggiators::plays (const EngineSnapshot::Layer& layer, int line) const noexcept
{
    // as it is in this block, whatever has been switched since
    if (line > 0)
        return lines[(size_t) line - 1].layer == layer.values.get();

    return std::none_of (lines.begin(), lines.end(), [&] (const Line& l) { return l.layer == layer.values.get() && l.isRunning; });
}

LayerArpeggiators::Line* LayerArpeggiators::find (const LayerValues* layer) noexcept
{
    for (auto& line : lines)
        if (line.layer == layer)
            return &line;

    return nullptr;
}
