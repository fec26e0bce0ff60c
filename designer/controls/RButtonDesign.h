#pragma once

#include "controls/RButton.h"
#include "designer/controls/DesignControl.h"

class RButtonDesign final : public DesignControl
{
public:
    explicit RButtonDesign (juce::ValueTree controlNode);

    void rebuild() override;
    void setParameterValue (float value) override;

private:
    void nodeChanged (const juce::Identifier& property) override;
    void modeChanged() override;
    void clicked();

    RButton* button = nullptr;
};
