#pragma once

#include "dsp/filters/GlidingFilter.h"
#include "dsp/visualeq/VisualEQProcessor.h"

namespace Vantrel::DSP
{

/** What sounds in a VisualEQProcessor: the sections with their memory. One thread at a time; nothing here allocates
    after construction. */
class VisualEQSections
{
public:
    VisualEQSections();

    /** As new, at this rate. */
    void prepare (double sampleRate) noexcept;
    void reset() noexcept;

    /** Moves to the settings. The first ones after prepare or reset hold at once. */
    void follow (const VisualEQProcessor& settings) noexcept;

    void process (juce::AudioBuffer<float>& buffer) noexcept;

    bool isEnabled() const noexcept         { return enabled; }
    bool feedsAnalysers() const noexcept    { return enabled && analysersActive; }

private:
    /** A filter for each band; those that never had one cost nothing. */
    class BandFilters
    {
    public:
        explicit BandFilters (int maxBands) : filters ((size_t) maxBands) {}

        void prepare (double sampleRate) noexcept;

        /** getDesign returns null for a band that is silent. */
        template <typename Bands, typename GetDesign>
        void follow (const Bands& bands, bool sectionRuns, GetDesign&& getDesign) noexcept;

        size_t size() const noexcept                 { return filters.size(); }
        ASPiK::GlidingFilter* begin() noexcept       { return filters.data(); }
        ASPiK::GlidingFilter* end() noexcept         { return filters.data() + numUsed; }

    private:
        std::vector<ASPiK::GlidingFilter> filters;
        size_t numUsed = 0;
    };

    bool isSounding() noexcept;
    void processPiece (ASPiK::StereoSample* samples, int numSamples, bool isStereo) noexcept;

    /** Parametric, then one for each graphic layout: a new layout fades in while the old one fades out. */
    std::array<BandFilters, 4> staticBands;
    std::vector<DynamicEQBand> dynamicBands;
    size_t numDynamicBands = 0;
    MultibandDynamics multiband;
    TransientShaper transient;

    bool enabled = false, analysersActive = false, startsAnew = true;
};

} // namespace Vantrel::DSP
