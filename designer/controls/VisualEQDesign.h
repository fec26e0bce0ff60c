#pragma once

#include "controls/visualeq/VisualEQComponentGL.h"
#include "designer/controls/DesignControl.h"

class EffectsProcessor;

/** Shows and, in preview mode, edits the engine's Visual EQ. Edits go into the current preset too. */
class VisualEQDesign final : public DesignControl
{
public:
    explicit VisualEQDesign (juce::ValueTree controlNode);

    /** Also follows another preset or engine. */
    void rebuild() override;

    void parentHierarchyChanged() override;

private:
    void nodeChanged (const juce::Identifier& property) override;
    DesignFrame::MenuItem createSwitch (juce::String text, const juce::Identifier& property, bool defaultValue);
    DesignFrame::MenuItem createModeItem (juce::String text, int displayMode);
    EffectsProcessor* findEffects() const;
    juce::ValueTree getPresetBands() const;
    void attach();
    void applyOptions();
    void addBand (juce::Point<float> frequencyAndGain);
    void storeBand (int index);

    Vantrel::GUI::VisualEQComponentGL* view = nullptr;
};
