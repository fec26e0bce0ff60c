#pragma once

#include "mapping/ButtonRow.h"
#include "mapping/CurrentPresetWatch.h"
#include "mapping/waveform/EditedSound.h"
#include "mapping/waveform/EditorSlider.h"
#include "mapping/waveform/WaveformViewport.h"
#include "services/EditedFiles.h"
#include "widgets/dialogs/AlertBox.h"

/** Edits the selected sample: its loop, its round-robin group and its sound. An edit of the sound is written at once,
    into a new file that the sample then plays. */
class AdvancedSampleEditor final : public juce::Component,
                                   private PresetParameters::Listener,
                                   private juce::AsyncUpdater
{
public:
    explicit AdvancedSampleEditor (InstrumentParameters&);

    /** Of the current preset. The editor is empty when there is no such sample. */
    void updateForSample (int layerIndex, int sampleIndex);

    /** Another program has written these. */
    void filesEdited (const FileVersions&);

    /** Writes the changed sound into a new file, unless the edit returns false. A failure is told to the user. */
    using Edit = std::function<bool (AudioEdits::Sound&)>;
    void edit (const juce::String& action, const Edit&);

    std::function<void (juce::File)> onPreviewFile;
    std::function<void()> onStopPreview;

    void paint (juce::Graphics&) override;
    void resized() override;
    void mouseWheelMove (const juce::MouseEvent&, const juce::MouseWheelDetails&) override {}

    EditorSlider loopStartSlider, loopEndSlider, rrGroupSlider;
    juce::Label rrStatusLabel;
    WaveformViewport waveformView;

private:
    std::vector<ButtonRow::Entry> getPlayButtons();
    std::vector<ButtonRow::Entry> getEditButtons();
    juce::Button& getLoopButton() const    { return playButtons.getButton (2); }

    void loadSound();
    void updateControls();
    void updateRoundRobinStatus();

    struct Ranges { juce::Range<int> loop, playing; };
    Ranges getRanges() const;
    juce::Range<int> getMarked (const Ranges&) const;
    bool isLooping() const;

    void play();
    void setLoop (juce::Range<int>, const Ranges& before);
    void setPlaying (juce::Range<int>, const Ranges& before);
    void moveLoopEnd (LoopEnd, int frame);
    void moveMarker (LoopEnd, int frame);
    void withSound (const juce::String& action, const std::function<void (AudioEdits::Sound&)>&);
    void findLoop();
    void snapToZeroCrossing (LoopEnd);
    void tellFailure (const juce::String& action, const juce::String& reason);

    void samplePlaybackChanged (int, int) override    { triggerAsyncUpdate(); }
    void handleAsyncUpdate() override                 { updateControls(); }

    InstrumentParameters& instrument;
    juce::WeakReference<PresetParameters> preset;
    juce::WeakReference<LayerParameters> layer;
    juce::WeakReference<SampleParameters> sample;
    EditedSound sound;

    ButtonRow playButtons, editButtons;
    std::optional<UndoStep> markerStep;
    std::optional<Ranges> rangesAtPress; // a drag there and back changes nothing
    AlertBox alertBox;
    CurrentPresetWatch presetWatch { instrument, *this };
};
