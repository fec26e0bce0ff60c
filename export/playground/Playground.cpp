#include "export/playground/Playground.h"

#include "export/ExportPlatform.h"
#include "widgets/themes/Palette.h"

namespace
{
    const juce::Colour background { 0xff15191f }, boxBackground { 0xff1d232b }, brightText { 0xffe0e6ef }, dimText { 0xff8893a3 };
    const juce::String ellipsis (juce::CharPointer_UTF8 ("\xe2\x80\xa6"));

    constexpr float numWhiteKeys = 50.0f;
    constexpr auto noPluginText = "No plugin loaded.", noSampleText = "(no sample loaded)";
}

Playground::Playground (PlaygroundEngine& engineToDrive, juce::MidiKeyboardState& keyboardState)
    : engine (engineToDrive), editorArea (background), keyboard (keyboardState)
{
    setOpaque (true);
    addLabels();
    addButtons();
    addSliders();

    pluginCombo.setTextWhenNothingSelected ("(no scanned plugins)");
    pluginCombo.setColour (juce::ComboBox::backgroundColourId, boxBackground);
    pluginCombo.setColour (juce::ComboBox::textColourId, brightText);
    keyboard.setAvailableRange (24, 108);

    for (auto* child : std::initializer_list<Component*> { &pluginCombo, &editorArea, &keyboard })
        addAndMakeVisible (child);

    listenToEngine();
    refreshPluginList();
    showSample();

    if (engine.hasPlugin())
        showLoadedPlugin();
}

Playground::~Playground()
{
    isClosing = true;
    *isSampleUnwanted = true;

    if (jobs != nullptr)
        jobs->removeAllJobs (true, -1);

    clearPluginEditor();
    engine.onPluginLoaded = engine.onPluginUnloaded = nullptr;
    engine.onScanProgress = engine.onScanFinished = nullptr;
}

void Playground::addLabels()
{
    using Font = juce::Font;
    using Justification = juce::Justification;
    struct Row { juce::Label& label; const char* text; float height; int style; Justification justification; };

    for (const auto& row : { Row { titleLabel,         "Playground - VST3 Test Host",          18.0f, Font::bold,  Justification::centredLeft },
                             Row { statusLabel,        noPluginText,                           13.0f, Font::plain, Justification::centredLeft },
                             Row { mixLabel,           "Plugin Mix",                           12.0f, Font::plain, Justification::centred },
                             Row { sampleSectionLabel, "Audio Sample (for FX plugin testing)", 13.0f, Font::bold,  Justification::centredLeft },
                             Row { sampleInfoLabel,    "",                                     12.0f, Font::plain, Justification::centredLeft },
                             Row { sampleGainLabel,    "Gain",                                 11.0f, Font::plain, Justification::centredRight } })
    {
        row.label.setText (row.text, juce::dontSendNotification);
        row.label.setFont (juce::FontOptions (row.height, row.style));
        row.label.setColour (juce::Label::textColourId, row.style == Font::bold ? brightText : dimText);
        row.label.setJustificationType (row.justification);
        addAndMakeVisible (row.label);
    }
}

void Playground::addButtons()
{
    struct Row { juce::Button& button; const char* text; std::function<void()> action; };

    for (const auto& row : { Row { scanButton,        "Scan VST3",      [this] { doScan(); } },
                             Row { loadButton,        "Load",           [this] { doLoadSelected(); } },
                             Row { browseButton,      "Browse File...", [this] { doBrowseAndLoad(); } },
                             Row { unloadButton,      "Unload",         [this] { doUnload(); } },
                             Row { loadSampleButton,  "Load Sample...", [this] { doLoadSample(); } },
                             Row { playButton,        "Play",           [this] { doToggleSamplePlay(); } },
                             Row { clearSampleButton, "Clear",          [this] { doClearSample(); } },
                             Row { loopToggle,        "Loop",           [this] { engine.sampleLooping = loopToggle.getToggleState(); } } })
    {
        row.button.setButtonText (row.text);
        row.button.onClick = row.action;
        addAndMakeVisible (row.button);
    }

    loopToggle.setToggleState (engine.sampleLooping, juce::dontSendNotification);

    for (const auto id : { juce::ToggleButton::textColourId, juce::ToggleButton::tickColourId }) // the page is dark in every theme
        loopToggle.setColour (id, brightText);
}

void Playground::addSliders()
{
    const auto add = [this] (juce::Slider& slider, std::atomic<float>& level)
    {
        slider.setLookAndFeel (&sliderLook);
        slider.setColour (juce::Slider::thumbColourId, DarkColors::accent);
        slider.setColour (juce::Slider::trackColourId, dimText);
        slider.setTextBoxStyle (slider.getTextBoxPosition(), false, 50, 16);
        slider.setColour (juce::Slider::textBoxTextColourId, brightText);
        slider.setColour (juce::Slider::textBoxBackgroundColourId, boxBackground);
        slider.setRange (0.0, 2.0, 0.01);
        slider.setValue (level, juce::dontSendNotification);
        slider.onValueChange = [&slider, &level] { level = (float) slider.getValue(); };
        addAndMakeVisible (slider);
    };

    add (mixSlider, engine.pluginMix);
    add (sampleGainSlider, engine.sampleGain);
}

void Playground::listenToEngine()
{
    engine.onPluginLoaded = [this] { post ([this] { showLoadedPlugin(); }); };
    engine.onScanFinished = [this] (int numKnown) { post ([this, numKnown] { showScanResult (numKnown); }); };

    engine.onPluginUnloaded = [this]
    {
        clearPluginEditor();
        setStatus (noPluginText);
    };

    engine.onScanProgress = [this] (int percent)
    {
        post ([this, percent] { setStatus ("Scanning VST3" + ellipsis + " " + juce::String (percent) + "%"); });
    };
}

//==============================================================================
void Playground::paint (juce::Graphics& g)    { g.fillAll (background); }

void Playground::resized()
{
    struct Item { Component& component; int width, gapAfter; };

    const auto placeFromLeft = [] (juce::Rectangle<int> row, std::initializer_list<Item> items)
    {
        for (const auto& item : items)
        {
            item.component.setBounds (row.removeFromLeft (item.width));
            row.removeFromLeft (item.gapAfter);
        }

        return row;
    };

    auto area = getLocalBounds().reduced (10);
    titleLabel.setBounds (area.removeFromTop (28));
    area.removeFromTop (6);
    placeFromLeft (area.removeFromTop (32), { { scanButton, 110, 8 }, { pluginCombo, 280, 4 }, { loadButton, 70, 4 },
                                              { browseButton, 130, 4 }, { unloadButton, 80, 0 } });
    area.removeFromTop (4);
    statusLabel.setBounds (area.removeFromTop (20));
    area.removeFromTop (6);

    auto strip = area.removeFromBottom (60);
    keyboard.setBounds (area.removeFromBottom (110));
    keyboard.setKeyWidth (juce::jmax (18.0f, (float) keyboard.getWidth() / numWhiteKeys)); // no blank stretch beside them
    area.removeFromBottom (10);

    sampleSectionLabel.setBounds (strip.removeFromTop (16));
    strip = placeFromLeft (strip, { { loadSampleButton, 110, 4 }, { playButton, 70, 4 },
                                    { clearSampleButton, 70, 4 }, { loopToggle, 70, 8 } });
    sampleGainSlider.setBounds (placeFromLeft (strip.removeFromRight (240), { { sampleGainLabel, 40, 0 } }));
    sampleInfoLabel.setBounds (strip);

    auto mixColumn = area.removeFromRight (90);
    mixLabel.setBounds (mixColumn.removeFromTop (18));
    mixSlider.setBounds (mixColumn);
    area.removeFromRight (8);
    editorArea.setBounds (area);
}

void Playground::visibilityChanged()
{
    timerCallback();

    if (isVisible())
        startTimerHz (10);
    else
        stopTimer();
}

void Playground::timerCallback()    { playButton.setButtonText (engine.samplePlaying ? "Pause" : "Play"); }

//==============================================================================
void Playground::setStatus (const juce::String& text)
{
    statusLabel.setText (text, juce::dontSendNotification);
    statusLabel.setTooltip (text); // paths and lists of files can be longer than the line
}

void Playground::refreshPluginList()
{
    listedTypes = engine.knownPluginList.getTypes();
    pluginCombo.clear (juce::dontSendNotification);
    int id = 0;

    for (const auto& type : listedTypes)
    {
        const auto text = type.name + (type.manufacturerName.isNotEmpty() ? " - " + type.manufacturerName : juce::String());
        pluginCombo.addItem (text.isNotEmpty() ? text : " ", ++id);
    }

    pluginCombo.setSelectedItemIndex (0, juce::dontSendNotification);
}

void Playground::showScanResult (int numKnown)
{
    const auto failed = engine.getFailedFileNames();
    setStatus ("Found " + juce::String (numKnown) + " VST3 plugin(s)."
               + (failed.isEmpty() ? juce::String() : " Failed: " + failed.joinIntoString (", ")));
    refreshPluginList();
}

void Playground::showLoadedPlugin()
{
    if (! engine.hasPlugin()) // unloaded again before this came
        return;

    setStatus ("Loaded: " + engine.getCurrentPluginName());
    embedCurrentPluginEditor();
}

void Playground::embedCurrentPluginEditor()
{
    clearPluginEditor();
    editorArea.setEditor (engine.createPluginEditor());

    if (editorArea.getEditor() == nullptr)
        setStatus (engine.getCurrentPluginName() + " loaded (this plugin has no editor).");
}

//==============================================================================
void Playground::runJob (std::function<void()> job)
{
    if (jobs == nullptr)
        jobs = std::make_unique<juce::ThreadPool> (juce::ThreadPoolOptions().withThreadName ("Playground").withNumberOfThreads (2));

    jobs->addJob (std::move (job));
}

void Playground::post (std::function<void()> action)
{
    juce::MessageManager::callAsync ([page = self, action = std::move (action)]
    {
        if (page != nullptr)
            action();
    });
}

void Playground::doScan()
{
    setStatus ("Scanning VST3 plugins" + ellipsis);
    scanButton.setEnabled (false);

    runJob ([this]
    {
        engine.scanForVST3Plugins ([this] { return isClosing.load(); });
        post ([this] { scanButton.setEnabled (true); });
    });
}

void Playground::doLoadSelected()
{
    const auto selected = pluginCombo.getSelectedId() - 1;

    if (selected < 0)
        return setStatus ("Select a plugin first, or click Browse File" + ellipsis);

    const auto types = engine.knownPluginList.getTypes();
    const auto* found = std::find_if (types.begin(), types.end(),
                                      [&] (const auto& type) { return type.isDuplicateOf (listedTypes[selected]); });

    if (juce::String error; ! engine.loadPluginByIndex ((int) (found - types.begin()), error))
        setStatus ("Load failed: " + error);
}

void Playground::doBrowseAndLoad()
{
    const juce::String title ("Select a VST3 plugin");
    const auto start = ExportPlatform::getCurrent().vst3Folders.front();
    const auto load = [this] (const juce::File& file) { loadPluginFile (file); };

   #if JUCE_LINUX
    fileChooser.openFolder (title, start, load); // a bundle is a folder, and choosers there take either files or folders
   #else
    fileChooser.openFileOrFolder (title, start, "*.vst3", load);
   #endif
}

void Playground::loadPluginFile (const juce::File& file)
{
    setStatus ("Checking " + file.getFileName() + ellipsis);

    runJob ([this, file]
    {
        juce::String error;
        const auto isFound = engine.addPluginFile (file, error, [this] { return isClosing.load(); });

        post ([this, file, isFound, error]() mutable
        {
            if (isFound)
                refreshPluginList();

            if (! isFound || ! engine.loadPluginFromFile (file, error))
                setStatus ("Load failed: " + error);
        });
    });
}

void Playground::doUnload()
{
    if (juce::String error; ! engine.unloadPlugin (error))
        setStatus (error);
}

//==============================================================================
void Playground::doLoadSample()
{
    fileChooser.open ("Select an audio sample", juce::File::getSpecialLocation (juce::File::userMusicDirectory),
                      "*.wav;*.aif;*.aiff;*.flac;*.ogg;*.mp3", [this] (const juce::File& file) { loadSampleFile (file); });
}

void Playground::loadSampleFile (const juce::File& file)
{
    struct Result
    {
        SampleData::Ptr sound;
        juce::String error;
    };

    *isSampleUnwanted = true;
    isSampleUnwanted = std::make_shared<std::atomic<bool>> (false);
    sampleInfoLabel.setText ("Reading " + file.getFileName() + ellipsis, juce::dontSendNotification);

    sampleReading.start ("Playground sample", [file, isUnwanted = isSampleUnwanted] (const auto&)
    {
        Result result;
        result.sound = PlaygroundEngine::readSampleFile (file, result.error, *isUnwanted);
        return result;
    },
    [this, file, isUnwanted = isSampleUnwanted] (const Result& result)
    {
        if (*isUnwanted)
            return;

        if (result.sound != nullptr)
            engine.setSample (result.sound, file.getFileName());
        else
            setStatus ("Sample load failed: " + result.error);

        showSample();
    });
}

void Playground::showSample()
{
    sampleInfoLabel.setText (engine.hasSample() ? engine.getCurrentSampleName() + "  (" + juce::String (engine.getSampleDurationSeconds(), 2) + "s)"
                                                : juce::String (noSampleText),
                             juce::dontSendNotification);
}

void Playground::doToggleSamplePlay()
{
    if (! engine.hasSample())
        return setStatus ("Load a sample first.");

    engine.samplePlaying = ! engine.samplePlaying;
    timerCallback();
}

void Playground::doClearSample()
{
    *isSampleUnwanted = true;
    engine.unloadSample();
    showSample();
}
