#pragma once

#include "controls/RSpectrumAnalyzer.h"
#include "controls/ViewTimer.h"
#include "designer/controls/DesignControl.h"

/** Shows what the engine plays in preview and test mode, else a flat line. */
class RSpectrumAnalyzerDesign final : public DesignControl,
                                      private ViewTimer
{
public:
    explicit RSpectrumAnalyzerDesign (juce::ValueTree controlNode);

    void rebuild() override;

private:
    void timerCallback() override;
    void nodeChanged (const juce::Identifier& property) override;

    RSpectrumAnalyzer* display = nullptr;
};
