#include "controls/RSpectrumAnalyzer.h"

RSpectrumAnalyzer::RSpectrumAnalyzer (bool isIdle) : idle (isIdle) {}

void RSpectrumAnalyzer::paint (juce::Graphics& g)
{
    g.fillAll (backgroundColour);
    g.setColour (lineColour);

    if (idle)
    {
        g.drawHorizontalLine (getHeight() / 2, 0.0f, (float) getWidth());
        return;
    }

    const auto last = (int) scopeData.size() - 1;
    const auto lowest = (float) getHeight() - 0.5f; // the line's half width keeps silence in sight
    juce::Path line;

    for (int i = 0; i <= last; ++i)
    {
        const juce::Point<float> point ((float) (i * getWidth() / last),
                                        juce::jlimit (0.5f, juce::jmax (0.5f, lowest),
                                                      (float) getHeight() * (1.0f - scopeData[(size_t) i])));

        if (i == 0)
            line.startNewSubPath (point);
        else
            line.lineTo (point);
    }

    g.strokePath (line, juce::PathStrokeType (1.0f));
}
