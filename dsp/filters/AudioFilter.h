#pragma once

#include "dsp/filters/FilterDesign.h"

namespace ASPiK
{

/** A filter set by its design, frequency, Q and gain. Silent until it gets its first parameters or rate. */
class AudioFilter final : public IAudioSignalProcessor
{
public:
    /** Forgets the sound. The coefficients stay those of the old rate: call setSampleRate next. */
    bool reset (double newSampleRate) override;

    /** Redesigns the filter for this rate; the sound in it goes on. */
    void setSampleRate (double newSampleRate) override;

    /** Cheap when nothing changed. */
    void setParameters (const AudioFilterSettings& newSettings);
    const AudioFilterSettings& getParameters() const noexcept    { return settings; }

    /** False for an unknown algorithm: the filter then keeps its response. */
    bool calculateFilterCoeffs();

    double processAudioSample (double xn) override
    {
        return coefficients.dry * xn + coefficients.wet * biquad.processAudioSample (xn);
    }

private:
    Biquad biquad;
    BiquadCoefficients coefficients;
    AudioFilterSettings settings;
    double sampleRate = 44100.0;
};

} // namespace ASPiK
