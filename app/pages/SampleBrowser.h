#pragma once

#include "app/pages/StandInPage.h"

class SampleBrowser final : public StandInPage
{
public:
    SampleBrowser() : StandInPage ("Samples") {}

    std::function<void (juce::Array<juce::File>)> onSamplesImported;
    std::function<void (juce::File)> onPreviewFile;
    std::function<void()> onStopPreview;
};
