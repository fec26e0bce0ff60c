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
        line.module = nullptr; // the next block prepares those that still run
    }

    reset();
}

void LayerArpeggiators::reset() noexcept
{
    for (auto& line : lines)
        line.arpeggiator.reset();

    clearNotes();
}

void LayerArpeggiators::clearNotes() noexcept
{
    for (auto& line : lines)
    {
        line.notes.clear();
        line.hasEnded = false;
    }
}

void LayerArpeggiators::process (const EngineSnapshot* snapshot, const juce::MidiBuffer& keys, int numSamples) noexcept
{
    clearNotes();

    for (auto& line : lines)
        line.isWanted = false;

    for (size_t i = 0; snapshot != nullptr && i < snapshot->layers.size(); ++i)
    {
        const auto& layer = snapshot->layers[i];
        const auto* module = findActive (layer);

        if (module == nullptr)
            continue;

        auto* line = find (module);

        if (line == nullptr)
        {
            line = find (nullptr);

            if (line == nullptr)
                continue;

            line->module = module;
            line->arpeggiator.prepare (rate, maximumBlockSize);
            line->arpeggiator.reset();
        }

        line->isWanted = true;

        auto settings = readArpeggiatorSettings (*module);
        settings.enabled = true; // it may have been switched off this very moment: then it ends with the next block
        line->arpeggiator.setSettings (settings);
        takeKeysInRange (keys, *layer.values);
        line->arpeggiator.process (keysInRange, line->notes, numSamples);
    }

    for (auto& line : lines)
    {
        if (line.module != nullptr && ! line.isWanted)
        {
            line.module = nullptr;
            line.hasEnded = true;
        }
    }
}

void LayerArpeggiators::takeKeysInRange (const juce::MidiBuffer& keys, const LayerValues& layer) noexcept
{
    const auto lowest = layer.keyStart.load (std::memory_order_relaxed), highest = layer.keyEnd.load (std::memory_order_relaxed);
    keysInRange.clear();

    for (const auto event : keys)
    {
        const auto isPressed = event.numBytes == 3 && (event.data[0] & 0xf0) == 0x90 && event.data[2] > 0;

        if (event.numBytes <= 3 && (! isPressed || (lowest <= event.data[1] && event.data[1] <= highest)))
            keysInRange.addEvent (event.data, event.numBytes, event.samplePosition);
    }
}

int LayerArpeggiators::getLine (const EngineSnapshot::Layer& layer) const noexcept
{
    for (const auto& module : layer.arpeggiators) // the one that runs in this block, whatever has been switched since
        for (size_t i = 0; i < lines.size(); ++i)
            if (lines[i].module == module.get())
                return (int) i + 1;

    return 0;
}

LayerArpeggiators::Line* LayerArpeggiators::find (const PresetValues* module) noexcept
{
    for (auto& line : lines)
        if (line.module == module)
            return &line;

    return nullptr;
}
