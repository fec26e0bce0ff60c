#include "designer/controls/RSpectrumAnalyzerDesign.h"
#include "controls/ControlFactory.h"
#include "designer/DesignerHost.h"
#include "dsp/EffectsProcessor.h"

RSpectrumAnalyzerDesign::RSpectrumAnalyzerDesign (juce::ValueTree controlNode)
    : DesignControl (std::move (controlNode), "Moving spectrum analyzer", {}), ViewTimer (this)
{
    knowsTestMode = true;
    frame.setMenu ("Spectrum Analyzer Actions:", { frame.duplicateItem ("Duplicate Spectrum Analyzer"),
                                                   frame.removeItem ("Remove Spectrum Analyzer") });
}

void RSpectrumAnalyzerDesign::rebuild()
{
    display = show (std::make_unique<RSpectrumAnalyzer> (! isLive()));
    ControlFactory::applyLook (*display, node);
    frame.completeStoredSize();

    if (isLive())
        startTimerHz (30);
    else
        stopTimer();
}

void RSpectrumAnalyzerDesign::nodeChanged (const juce::Identifier& property)
{
    if ((property == IDs::bgColor || property == IDs::freqColor) && display != nullptr)
        ControlFactory::applyLook (*display, node);
}

void RSpectrumAnalyzerDesign::timerCallback()
{
    auto* host = findParentComponentOfClass<DesignerHost>();
    auto* effects = host != nullptr ? host->getEffectsProcessor() : nullptr;

    if (effects == nullptr)
        return;

    const auto magnitudes = [&analyzer = effects->visualEQ.postAnalyzer]
    {
        const std::scoped_lock lock (analyzer.mutex); // other displays read it too, so its new-data flag is left alone
        return analyzer.magnitudes;
    }();

    auto& levels = display->scopeData;
    const auto before = levels;
    const auto binsPerPoint = (float) magnitudes.size() / (float) levels.size();

    for (size_t i = 0; i < levels.size(); ++i)
    {
        const auto position = (float) i * binsPerPoint;
        const auto bin = (size_t) position;
        const auto next = juce::jmin (bin + 1, magnitudes.size() - 1);
        const auto db = magnitudes[bin] + (position - (float) bin) * (magnitudes[next] - magnitudes[bin]);
        levels[i] = (db + 100.0f) / 100.0f;
    }

    if (levels != before)
        display->repaint();
}
