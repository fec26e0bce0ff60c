#pragma once

#include "designer/controls/DesignControl.h"

/** A picture. In preview mode a click on it opens or closes the panel it names. */
class RStaticImageDesign final : public DesignControl
{
public:
    explicit RStaticImageDesign (juce::ValueTree controlNode);

    void rebuild() override;

    void paint (juce::Graphics&) override;
    void paintOverChildren (juce::Graphics&) override;
    void mouseUp (const juce::MouseEvent&) override;

private:
    void nodeChanged (const juce::Identifier& property) override;
    void modeChanged() override    { repaint(); }
    bool isSelected() const;

    bool hasPicture = false;
    juce::TimedCallback tintTimer; // sliders change the tint many times a second
};
