#pragma once

#include "widgets/StandInPanel.h"

class SampleBrowser final : public StandInPanel
{
public:
    SampleBrowser() : StandInPanel ("Samples") {}

    std::function<void (juce::Array<juce::File>)> onSamplesImported;
    std::function<void (juce::File)> onPreviewFile;
    std::function<void()> onStopPreview;
};
