#include "dsp/filters/AudioFilter.h"

namespace ASPiK
{

bool AudioFilter::reset (double newSampleRate)
{
    biquad.setForm (BiquadForm::transposedCanonical);
    sampleRate = newSampleRate;
    return biquad.reset (newSampleRate);
}

void AudioFilter::setSampleRate (double newSampleRate)
{
    sampleRate = newSampleRate;
    calculateFilterCoeffs();
}

void AudioFilter::setParameters (const AudioFilterSettings& newSettings)
{
    if (newSettings == settings)
        return;

    settings = newSettings;

    if (settings.q <= 0.0)
        settings.q = 0.707;

    calculateFilterCoeffs();
}

bool AudioFilter::calculateFilterCoeffs()
{
    if (! designFilter (settings, sampleRate, coefficients))
        return false;

    biquad.setCoefficients (coefficients);
    return true;
}

} // namespace ASPiK
