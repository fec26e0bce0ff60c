#include "controls/RFader.h"

#include "controls/Artwork.h"
#include "controls/DrawnLook.h"

namespace
{
    void drawFader (juce::Graphics& g, juce::Rectangle<float> bounds, float proportion)
    {
        const auto capWidth = juce::jmin (bounds.getWidth() - 4.0f, 44.0f);
        const auto capHeight = juce::jmin (capWidth * 0.62f, bounds.getHeight() * 0.3f);

        if (capWidth < 4.0f || capHeight < 2.0f)
            return;

        const auto travel = bounds.reduced (0.0f, capHeight * 0.5f + 3.0f);
        const auto y = travel.getBottom() - travel.getHeight() * proportion;
        const auto grooveWidth = juce::jlimit (3.0f, 7.0f, capWidth * 0.17f);
        const auto groove = travel.withSizeKeepingCentre (grooveWidth, travel.getHeight() + 4.0f);

        constexpr int numSteps = 10;

        for (int step = 0; step <= numSteps; ++step)
        {
            const auto tickY = travel.getY() + travel.getHeight() * (float) step / (float) numSteps;
            const auto length = capWidth * (step % 5 == 0 ? 0.26f : 0.16f);
            g.setColour (juce::Colours::white.withAlpha (step % 5 == 0 ? 0.34f : 0.17f));

            for (auto side : { -1.0f, 1.0f })
                g.fillRect (juce::Rectangle<float> (length, 1.0f)
                                .withCentre ({ bounds.getCentreX() + side * (grooveWidth * 0.5f + 3.0f + length * 0.5f), tickY }));
        }

        DrawnLook::fillSunken (g, DrawnLook::roundedBox (groove, grooveWidth * 0.5f), DrawnLook::groove);

        juce::Path level;
        level.startNewSubPath (bounds.getCentreX(), travel.getBottom());
        level.lineTo (bounds.getCentreX(), y);
        DrawnLook::strokeGlowing (g, level, DrawnLook::accent, grooveWidth * 0.4f);

        const auto cap = juce::Rectangle<float> (capWidth, capHeight).withCentre ({ bounds.getCentreX(), y });
        DrawnLook::fillRaised (g, DrawnLook::roundedBox (cap, capHeight * 0.18f), DrawnLook::body.brighter (0.15f), capHeight * 0.22f);

        // A hollow for the finger, with the line to read the value at.
        const auto hollow = cap.reduced (1.5f, capHeight * 0.24f);
        g.setGradientFill ({ juce::Colours::black.withAlpha (0.42f), hollow.getCentreX(), hollow.getY(),
                             juce::Colours::white.withAlpha (0.16f), hollow.getCentreX(), hollow.getBottom(), false });
        g.fillRect (hollow);
        g.setColour (juce::Colours::white.withAlpha (0.95f));
        g.fillRect (cap.withSizeKeepingCentre (capWidth - 3.0f, juce::jmax (1.5f, capHeight * 0.08f)));
    }
}

RFader::RFader (juce::Image capImage, float opacity)
    : cap (std::move (capImage))
{
    setTextBoxStyle (NoTextBox, false, 0, 0);
    setPopupDisplayEnabled (true, true, getParentComponent(), 2000);
    setSliderStyle (LinearVertical);
    setSliderSnapsToMousePosition (false);
    Artwork::applyOpacity (cap, opacity);
}

void RFader::paint (juce::Graphics& g)
{
    const auto proportion = (float) valueToProportionOfLength (getValue());

    if (cap.isValid())
    {
        const auto height = (float) getHeight(), capHeight = height / 5.0f;
        painter.draw (g, cap, { 0, (int) ((height - capHeight) * (1.0f - proportion)), getWidth(), (int) capHeight });
    }
    else
    {
        drawFader (g, getLocalBounds().toFloat(), proportion);
    }
}
