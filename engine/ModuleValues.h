#pragma once

#include <array>
#include <atomic>

#include "model/Catalogue.h"

/** The values of one OSC, LFO or ARP module as atomics: written on the message thread, read anywhere.
    They go by the catalogue indices of the preset's own oscillator, LFO and arpeggiator. */
class ModuleValues final : public juce::ReferenceCountedObject
{
public:
    using Ptr = juce::ReferenceCountedObjectPtr<ModuleValues>;

    explicit ModuleValues (const juce::ValueTree& module);

    float get (int catalogueIndex) const noexcept    { return values[(size_t) catalogueIndex].load (std::memory_order_relaxed); }

    std::atomic<bool> arpEnabled { true }; // has no catalogue entry

    /** Message thread: takes over one property of the module's node. */
    void follow (const juce::ValueTree& module, const juce::Identifier& property);

private:
    std::array<std::atomic<float>, Index::synthPan + 1> values;
};
