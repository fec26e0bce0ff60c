#pragma once

#include "controls/RKeyboard.h"
#include "export/playground/EditorArea.h"
#include "export/playground/PlaygroundEngine.h"
#include "services/BackgroundJobs.h"
#include "widgets/dialogs/FileDialog.h"

/** The page on which VST3 plug-ins are tried out: it drives the engine and shows its state. */
class Playground final : public juce::Component,
                         private juce::Timer
{
public:
    /** Both must outlive the page. */
    Playground (PlaygroundEngine&, juce::MidiKeyboardState&);

    /** Stops a scan and waits for its end. */
    ~Playground() override;

    // What follows the choice of a file
    void loadPluginFile (const juce::File&);
    void loadSampleFile (const juce::File&);

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void addLabels();
    void addButtons();
    void addSliders();
    void listenToEngine();

    void refreshPluginList();
    void embedCurrentPluginEditor();
    void clearPluginEditor()    { editorArea.setEditor (nullptr); }
    void showLoadedPlugin();
    void showScanResult (int numKnown);
    void setStatus (const juce::String&);

    void doScan();
    void doLoadSelected();
    void doBrowseAndLoad();
    void doUnload();
    void doLoadSample();
    void doToggleSamplePlay();
    void doClearSample();
    void showSample();

    void runJob (std::function<void()>);

    /** Any thread. Nothing happens when the page is gone by then. */
    void post (std::function<void()>);

    void timerCallback() override;
    void visibilityChanged() override;

    PlaygroundEngine& engine;
    juce::Array<juce::PluginDescription> listedTypes; // a scan changes the engine's list while the box still shows these

    juce::LookAndFeel_V4 sliderLook; // the program's own leaves no room for a slider's number
    juce::Label titleLabel, statusLabel, mixLabel, sampleSectionLabel, sampleInfoLabel, sampleGainLabel;
    juce::TextButton scanButton, loadButton, browseButton, unloadButton, loadSampleButton, playButton, clearSampleButton;
    juce::ToggleButton loopToggle;
    juce::ComboBox pluginCombo;
    juce::Slider mixSlider { juce::Slider::LinearVertical, juce::Slider::TextBoxBelow };
    juce::Slider sampleGainSlider { juce::Slider::LinearHorizontal, juce::Slider::TextBoxRight };
    EditorArea editorArea;
    RKeyboard keyboard;
    FileDialog fileChooser;

    const SafePointer<Playground> self { this }; // made here, since other threads only copy it
    std::atomic<bool> isClosing { false };
    std::unique_ptr<juce::ThreadPool> jobs; // a scan, and a browsed file beside it
    std::shared_ptr<std::atomic<bool>> isSampleUnwanted = std::make_shared<std::atomic<bool>> (false); // the one that is being read
    BackgroundJobs sampleReading;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (Playground)
};
