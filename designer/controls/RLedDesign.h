#pragma once

#include "designer/controls/DesignControl.h"

/** A lamp; it draws itself. */
class RLedDesign final : public DesignControl
{
public:
    explicit RLedDesign (juce::ValueTree controlNode);

    void rebuild() override;
    void paint (juce::Graphics&) override;
};
