/*
 * Fills the area with the stored colour and the optional picture, straight onto the target or,
 * with the tint on, by way of a cached image that the tint is applied to. That cache is redrawn
 * when the dirty flag is set or its bounds differ from the area.
 */
#include "controls/InterfaceBackground.h"

#include "controls/ColorUtil.h"
#include "model/IDs.h"
#include "model/interface/ControlBounds.h"

void InterfaceBackground::setPicture (const juce::Image& newPicture)
{
    picture = newPicture;
    tintDirty = true;
}

void InterfaceBackground::paint (juce::Graphics& g, juce::Rectangle<int> area)
{
    if (! guiState[IDs::hueSaturationOn] || area.isEmpty())
    {
        paintUntinted (g, area);
        return;
    }

    area = area.getIntersection ({ largestInterfaceSize, largestInterfaceSize });

    // The exchange stands first so that the flag is cleared even when the size differs too;
    // otherwise the next paint would tint again.
    if (std::exchange (tintDirty, false) || tinted.getBounds() != area)
    {
        tinted = juce::Image (juce::Image::ARGB, area.getWidth(), area.getHeight(), true, juce::SoftwareImageType());
        juce::Graphics tintedGraphics (tinted);
        paintUntinted (tintedGraphics, area);
        ColorUtil::applyHueSaturation (&tinted, guiState[IDs::hue], guiState[IDs::saturation], guiState[IDs::lightness]);
    }

    g.drawImageAt (tinted, 0, 0);
}

void InterfaceBackground::paintUntinted (juce::Graphics& g, juce::Rectangle<int> area) const
{
    g.fillAll (juce::Colour::fromString (guiState[IDs::bgColor].toString()));

    if (guiState[IDs::bgImageOnOff] && picture.isValid())
        g.drawImage (picture, area.toFloat());
}
