#include "dsp/visualeq/GraphicEQ.h"

#include "dsp/filters/FilterDesign.h"

namespace Vantrel::DSP
{

namespace
{
    void layOut (GraphicEQ& eq, std::initializer_list<float> frequencies, float q)
    {
        eq.bands.clear();

        for (const auto frequency : frequencies)
        {
            GraphicEQBand band;
            band.frequency = frequency;
            band.q = q;
            band.sampleRate = eq.sampleRate;
            band.updateFilter();
            eq.bands.push_back (band);
        }
    }
}

void GraphicEQBand::updateFilter()
{
    using Algorithm = ASPiK::AudioFilterAlgorithm;

    ASPiK::designFilter ({ gain >= 0.0f ? Algorithm::peakConstantQ : Algorithm::peakNonConstantQ,
                           ASPiK::limitToSampleRate (frequency, sampleRate),
                           q > 0.0f ? q : 0.707,
                           gain },
                         sampleRate, design);
}

void GraphicEQ::initializeTenBand()
{
    layOut (*this, { 31.0f, 62.0f, 125.0f, 250.0f, 500.0f, 1000.0f, 2000.0f, 4000.0f, 8000.0f, 16000.0f }, 1.414f);
}

void GraphicEQ::initializeFifteenBand()
{
    layOut (*this,
            { 25.0f, 40.0f, 63.0f, 100.0f, 160.0f, 250.0f, 400.0f, 630.0f,
              1000.0f, 1600.0f, 2500.0f, 4000.0f, 6300.0f, 10000.0f, 16000.0f },
            2.145f);
}

void GraphicEQ::initializeThirtyOneBand()
{
    layOut (*this,
            { 20.0f, 25.0f, 31.5f, 40.0f, 50.0f, 63.0f, 80.0f, 100.0f, 125.0f, 160.0f, 200.0f,
              250.0f, 315.0f, 400.0f, 500.0f, 630.0f, 800.0f, 1000.0f, 1250.0f, 1600.0f, 2000.0f,
              2500.0f, 3150.0f, 4000.0f, 5000.0f, 6300.0f, 8000.0f, 10000.0f, 12500.0f, 16000.0f, 20000.0f },
            4.318f);
}

void GraphicEQ::initializeLayout (int preset)
{
    switch (preset)
    {
        case 0:     initializeTenBand(); break;
        case 1:     initializeFifteenBand(); break;
        case 2:     initializeThirtyOneBand(); break;
        default:    bands.clear(); break;
    }
}

} // namespace Vantrel::DSP
