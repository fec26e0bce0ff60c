#pragma once

#include "mapping/CurrentPresetWatch.h"
#include "mapping/zones/MidiKeyboard.h"
#include "mapping/zones/ZoneCanvas.h"

/** The zone map: the samples of one layer by key and velocity, above a keyboard that zooms and scrolls with them. */
class KeyRangeComponent final : public juce::Component,
                                private PresetParameters::Listener,
                                private juce::AsyncUpdater
{
public:
    KeyRangeComponent (InstrumentParameters&, juce::MidiKeyboardState&);

    /** Shows the samples that this layer has now, none of them selected. It may be null. */
    void loadKeyRangeBlocks (LayerParameters*);

    /** The keyboard shows the root of the first one. */
    void setSelectedSamples (const std::vector<int>& indices);

    /** 0.5 to 3. What is in the middle stays there; on leaving 1 that is the selected sample. */
    void setZoomLevel (float);
    float getZoomLevel() const noexcept    { return zoomLevel; }

    /** Scrolls to the selected sample's root, or to middle C. */
    void centerView();

    void paint (juce::Graphics&) override;
    void resized() override;

    juce::Viewport viewport;
    juce::Component content;
    ZoneCanvas canvas { viewport };
    MidiKeyboard keyboard;

private:
    void updateKeyRangeContrainers();
    void updateRootNoteDisplay();
    void scrollTo (double centreX);

    void layerKeyRangeChanged() override;
    void sampleKeyRangeChanged() override    { triggerAsyncUpdate(); }
    void sampleVelRangeChanged() override    { triggerAsyncUpdate(); }
    void sampleRootChanged() override        { updateRootNoteDisplay(); }
    void handleAsyncUpdate() override        { canvas.placeZones(); }

    juce::WeakReference<LayerParameters> layer;
    juce::Range<int> layerKeys; // as last seen
    std::vector<std::pair<juce::WeakReference<SampleParameters>, juce::Range<int>>> keysBeforeStep;
    int constrainingStep = -1;
    float zoomLevel = 1.0f;
    CurrentPresetWatch presetWatch;
};
