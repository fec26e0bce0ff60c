#pragma once

#include "library/browsers/presets/PresetManager.h"
#include "mapping/import/SampleImport.h"
#include "mapping/list/SampleList.h"
#include "mapping/page/LayerTabs.h"
#include "mapping/page/SampleSelection.h"
#include "mapping/properties/PropertiesMenu.h"
#include "mapping/waveform/AdvancedSampleEditor.h"
#include "mapping/zones/KeyRangeComponent.h"
#include "widgets/dialogs/FileDialog.h"

/** The "Sample Editor" page. Takes dropped files, and keeps tabs, zone map, list, waveform editor and properties on the
    same layer and sample. It follows changes of the instrument a moment later, however many there are. */
class MappingEditor final : public juce::Component,
                            public juce::FileDragAndDropTarget,
                            public juce::DragAndDropTarget,
                            private SampleList::Listener,
                            private PresetParameters::Listener,
                            private juce::AsyncUpdater
{
public:
    MappingEditor (InstrumentParameters&, juce::MidiKeyboardState&);

    /** Adds the files to the selected layer, and tells the user of those that can't be read. */
    void loadSamples (const juce::Array<juce::File>&);
    void launchSampleFileChooser();

    void selectLayer (int layer);
    void selectSample (int index);
    void selectAllSamples();
    void deselectAllSamples();
    void deleteSelectedSamples();
    void transposeSelectedSamples (int semitones);

    /** Shows the selected layer as it is now. */
    void refreshSampleComponents();

    /** So many samples of the preset are silent, because memory is full: marks them in the list, and tells the user. */
    void showSamplesLeftOut (int numSamples);

    /** What the last MIDI message was, in words. */
    void showMidiMessage (const juce::String& text)    { midiMonitor.setText (text, juce::dontSendNotification); }

    std::function<void (juce::File)> onPreviewFile;
    std::function<void()> onStopPreview;

    /** Asks where the files are that the project misses. */
    std::function<void()> onLocateMissingSamples;

    bool isInterestedInFileDrag (const juce::StringArray& paths) override;
    void fileDragEnter (const juce::StringArray&, int, int) override    { showDropOverlay (true); }
    void fileDragExit (const juce::StringArray&) override               { showDropOverlay (false); }
    void filesDropped (const juce::StringArray& paths, int x, int y) override;

    bool isInterestedInDragSource (const SourceDetails&) override;
    void itemDragEnter (const SourceDetails&) override    { showDropOverlay (true); }
    void itemDragExit (const SourceDetails&) override     { showDropOverlay (false); }
    void itemDropped (const SourceDetails&) override;
    bool shouldDrawDragImageWhenOver() override           { return false; } // on Linux it would stay after the drop

    void paintOverChildren (juce::Graphics&) override;
    void resized() override;

    // The dock shows these two
    PresetManager presetManager;
    PropertiesMenu propertiesMenu;

    juce::Label midiMonitor;
    LayerTabs layerTabs;
    KeyRangeComponent zoneMap;
    SampleList sampleList { *this };
    AdvancedSampleEditor sampleEditor;

private:
    LayerParameters* getLayer() const;
    SampleParameters* getSample (int index) const;
    template <typename Command, typename... Arguments> void changeLayer (Command, const Arguments&...);

    void zonePressed (int index, bool addsToSelection);
    void zonesLassoed (const std::vector<int>& indices);
    void showSelection();
    void indicesChanged();
    void showDropOverlay (bool);

    void sampleListSampleSelected (int index, bool isShiftDown) override;
    void sampleListSampleToggled (int index) override;
    void selectSampleMulti (const std::vector<int>& indices) override;
    void sampleListSampleMoved (int index, int places) override;
    void sampleListVelocitiesMoved (int index, int steps) override;
    void previewSample (int index) override;
    void sampleListSampleRemoved (int index) override;
    void sampleListSettingsCopied (int index) override    { copiedSample = getSample (index); }
    void sampleListSettingsPasted (int index) override;
    void locateMissingSamples() override          { juce::NullCheckedInvocation::invoke (onLocateMissingSamples); }
    bool isSampleMissing (int index) const override;
    bool isSampleLeftOut (int index) const override;

    void layerAdded (int layer, int) override;
    void layerRemoved (int layer, int) override;
    void sampleAdded (const juce::File&, SampleIndex, SampleIndex) override;
    void sampleRemoved (SampleIndex, SampleIndex) override;
    void layersOrderChanged() override             { indicesChanged(); }
    void layerNameChanged() override               { layerTabs.loadLayerTabs (selection.getLayer()); }
    void sampleFileChanged (int, int) override     { triggerAsyncUpdate(); }
    void handleAsyncUpdate() override              { refreshSampleComponents(); }

    InstrumentParameters& instrument;
    SampleSelection selection;
    SampleImport sampleImport;
    juce::WeakReference<SampleParameters> copiedSample;
    bool isDropNear = false;

    ButtonRow viewButtons, sampleButtons;
    AlertBox alertBox;
    FileDialog fileDialog;
    CurrentPresetWatch presetWatch { instrument, *this };
};
