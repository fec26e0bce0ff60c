#pragma once

#include "model/instrument/Catalogue.h"
#include "model/instrument/EffectParameters.h"

/** The values of one preset as atomics. Written on the message thread, read anywhere. */
class PresetValues final : public juce::ReferenceCountedObject
{
public:
    using Ptr = juce::ReferenceCountedObjectPtr<PresetValues>;

    PresetValues();
    explicit PresetValues (const juce::ValueTree& preset);

    /** In the parameter's own unit; toggles are 0 or 1. A property that is missing has its catalogue default. */
    float get (int catalogueIndex) const noexcept             { return values[(size_t) catalogueIndex].load (std::memory_order_relaxed); }

    void set (int catalogueIndex, float newValue) noexcept
    {
        values[(size_t) catalogueIndex].store (newValue, std::memory_order_relaxed);
    }

    bool isOn (int catalogueIndex) const noexcept     { return get (catalogueIndex) > 0.5f; }
    int getInt (int catalogueIndex) const noexcept    { return juce::roundToInt (get (catalogueIndex)); }

    std::atomic<bool> arpEnabled { false }, hybridMode { false };

    /** Message thread: takes over one property, or all of them. */
    void follow (const juce::ValueTree& preset, const juce::Identifier& property);
    void followAll (const juce::ValueTree& preset);

    cal::ADSRParameters getADSRParams() const noexcept;
    bool getDriveOnOff() const noexcept         { return isOn (Index::driveOnOff); }
    float getDrive() const noexcept             { return get (Index::drive); }
    FilterParameters getFilterParameters() const noexcept;
    ChorusParameters getChorusParameters() const noexcept;
    PhaserParameters getPhaserParameters() const noexcept;
    DelayParameters getDelayParameters() const noexcept;
    ReverbParameters getReverbParameters() const noexcept;
    ConvolutionReverbParameters getConvReverbParameters() const noexcept;
    EqualizerParameters getEqualizerParameters() const noexcept;
    DistortionParameters getDistortionParameters() const noexcept;
    float getGain() const noexcept              { return get (Index::gain); }
    bool getLimiterOnOff() const noexcept       { return isOn (Index::limiterOnOff); }
    CompressorParameters getCompressorParameters() const noexcept;
    FlangerParameters getFlangerParameters() const noexcept;
    TremoloParameters getTremoloParameters() const noexcept;
    AutoPanParameters getAutoPanParameters() const noexcept;
    bool getVisualEQEnabled() const noexcept    { return isOn (Index::visualEQEnabled); }

private:
    std::array<std::atomic<float>, (size_t) numInstParams> values;
};
