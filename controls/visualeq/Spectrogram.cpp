#include "controls/visualeq/Spectrogram.h"

namespace Vantrel::GUI
{

namespace
{
    juce::Colour getHeat (float db)
    {
        const auto heat = juce::jlimit (0.0f, 1.0f, (db + 100.0f) / 100.0f);

        if (heat < 0.25f)
            return juce::Colour::fromHSV (0.66f, 1.0f, 4.0f * heat, 1.0f);

        return juce::Colour::fromHSV (0.66f * juce::jmax (0.0f, 1.0f - (heat - 0.25f) / 0.5f), 1.0f, 1.0f, 1.0f);
    }
}

bool Spectrogram::add (const Levels& levels)
{
    if (std::exchange (newest, levels) == levels)
        return false;

    history.moveImageSection (0, 1, 0, 0, numPoints, numRows - 1);
    juce::Image::BitmapData row (history, 0, 0, numPoints, 1, juce::Image::BitmapData::writeOnly);

    for (int i = 0; i < numPoints; ++i)
        row.setPixelColour (i, 0, getHeat (levels[(size_t) i]));

    return true;
}

void Spectrogram::clear()
{
    history.clear (history.getBounds());
}

void Spectrogram::draw (juce::Graphics& g, juce::Rectangle<float> area, float opacity) const
{
    g.setOpacity (opacity);
    g.drawImage (history, area, juce::RectanglePlacement::stretchToFit);
}

} // namespace Vantrel::GUI
