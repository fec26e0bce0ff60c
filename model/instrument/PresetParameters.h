#pragma once

#include "model/instrument/LayerParameters.h"
#include "model/instrument/PresetValues.h"

/** One PRESET node of an instrument with its layers. Message thread; only the values are read elsewhere. */
class PresetParameters final : private juce::ValueTree::Listener,
                               private juce::AsyncUpdater
{
public:
    explicit PresetParameters (juce::ValueTree preset);
    ~PresetParameters() override;

    /** Edits through it reach the values and the listeners like all others. */
    juce::ValueTree& getPresetState() noexcept               { return node; }
    const juce::ValueTree& getNode() const noexcept          { return node; }

    /** The effect settings and all other parameters, for any thread. */
    PresetValues& getValues() const noexcept                 { return *values; }
    PresetValues::Ptr getValuesPtr() const noexcept          { return values; }

    juce::String getPresetName() const;
    void setPresetName (const juce::String&);

    int getNumLayers() const noexcept                                       { return layers.size(); }
    LayerParameters* getLayerParameters (int index) const noexcept          { return layers[index]; } // null when out of range
    std::vector<LayerParameters*> getAllLayerParameters() const             { return layers.getAll(); }

    // An undo step each
    void addLayer();
    void removeLayer (int index); // never the last one
    void moveLayerUp (int index);
    void moveLayerDown (int index);

    /** For edits that the tree doesn't show, such as a rewritten audio file. */
    void notifySampleParametersChanged();

    /** Called on the message thread, after the change. A pair is (layer, sample). */
    struct Listener
    {
        using SampleIndex = std::pair<int, int>;

        virtual ~Listener() = default;

        virtual void layerAdded (int /*layer*/, int /*numLayers*/) {}
        virtual void layerRemoved (int /*layer*/, int /*numLayers*/) {}
        virtual void sampleAdded (const juce::File&, SampleIndex, SampleIndex /*the same*/) {}
        virtual void sampleRemoved (SampleIndex, SampleIndex /*the same*/) {}
        virtual void layersOrderChanged() {} // later than the move; also after samples moved
        virtual void layerNameChanged() {}
        virtual void layerKeyRangeChanged() {}
        virtual void sampleKeyRangeChanged() {}
        virtual void sampleVelRangeChanged() {}
        virtual void sampleRootChanged() {}
        virtual void sampleParametersChanged() {} // notifySampleParametersChanged() was called
        virtual void samplesOrderChanged (int /*layer*/) {}
        virtual void samplePlaybackChanged (int /*layer*/, int /*sample*/) {} // any other setting of a sample
        virtual void sampleFileChanged (int /*layer*/, int /*sample*/) {}
        virtual void layerMixChanged (int /*layer*/) {} // gain, pan, envelope or pitch
        virtual void presetParameterChanged (int /*catalogueIndex*/) {}
        virtual void hybridModeChanged() {}
    };

    void addListener (Listener* listener)       { listeners.add (listener); }
    void removeListener (Listener* listener)    { listeners.remove (listener); }

private:
    void followLayers();
    void followSamples (const juce::ValueTree& layerNode, const juce::ValueTree& changedSample);
    void moveLayer (int from, int to, const juce::String& stepName);
    void layerPropertyChanged (int layer, const juce::Identifier& property);
    void samplePropertyChanged (int layer, int sample, const juce::Identifier& property);

    void valueTreePropertyChanged (juce::ValueTree&, const juce::Identifier&) override;
    void valueTreeChildAdded (juce::ValueTree&, juce::ValueTree&) override;
    void valueTreeChildRemoved (juce::ValueTree&, juce::ValueTree&, int) override;
    void valueTreeChildOrderChanged (juce::ValueTree&, int, int) override;
    void handleAsyncUpdate() override;

    juce::ValueTree node;
    const PresetValues::Ptr values;
    ChildWrappers<LayerParameters> layers;
    juce::ListenerList<Listener> listeners;

    JUCE_DECLARE_WEAK_REFERENCEABLE (PresetParameters)
    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (PresetParameters)
};
