#include "app/pages/SettingsPanel.h"

SettingsPanel::SettingsPanel (juce::AudioDeviceManager& deviceManager) : devices (deviceManager)
{
    for (const auto* name : { "Dark Theme", "Light Theme", "Custom" })
        themeList.addItem (name, themeList.getNumItems() + 1);

    scaleSlider.setRange (0.8, 1.5, 0.1);
    scaleSlider.setValue (1.0, juce::dontSendNotification);
    uiPage.addAndMakeVisible (themeList);
    uiPage.addAndMakeVisible (scaleSlider);

    for (auto& option : sampleEditorOptions)
        sampleEditorPage.addChildComponent (option);

    for (auto& page : emptyPages)
    {
        page.setText ("UNDER DEVELOPMENT", juce::dontSendNotification);
        page.setJustificationType (juce::Justification::centred);
        page.setColour (juce::Label::textColourId, juce::Colour (0xff888888));
    }

    marketplacePage.setViewedComponent (&marketplaceContent, false);
    marketplacePage.setScrollBarsShown (true, false);
    marketplacePage.setScrollOnDragMode (juce::Viewport::ScrollOnDragMode::all);

    addTabs();

    advancedModeButton.onClick = [this] { setAdvancedMode (advancedModeButton.getToggleState()); };
    addAndMakeVisible (advancedModeButton);

    devices.addChangeListener (this);
    ThemeManager::getInstance().addListener (this);
    themeChanged();

    // looking for devices takes its time, and the window is to stand first
    juce::Timer::callAfterDelay (50, [page = SafePointer<SettingsPanel> (this)]
    {
        if (page != nullptr)
            page->createDeviceSelector();
    });
}

SettingsPanel::~SettingsPanel()
{
    ThemeManager::getInstance().removeListener (this);
    devices.removeChangeListener (this);
}

void SettingsPanel::changeListenerCallback (juce::ChangeBroadcaster*)
{
    if (isShowing() && onDevicesChanged != nullptr) // else the program has opened a device by itself
        onDevicesChanged();
}

void SettingsPanel::addTabs()
{
    for (const auto& [name, page] : std::initializer_list<std::pair<const char*, juce::Component*>> {
             { "AUDIO/MIDI", &audioPage },
             { "UI", &uiPage },
             { "COBALTFORGE", &marketplacePage },
             { "Playground", &emptyPages[0] },
             { "Sample Editor", &sampleEditorPage },
             { "GUI Designer", &emptyPages[1] },
             { "FX Editor", &emptyPages[2] },
             { "Synth Editor", &emptyPages[3] } })
        tabs.addPage (name, *page);

    addAndMakeVisible (tabs);
}

void SettingsPanel::createDeviceSelector()
{
    deviceSelector = std::make_unique<juce::AudioDeviceSelectorComponent> (devices, 0, 2, 2, 2, true, true, true, true);
    audioPage.addAndMakeVisible (*deviceSelector);
    resized();
}

void SettingsPanel::setAdvancedMode (bool isAdvanced)
{
    for (auto& option : sampleEditorOptions)
        option.setVisible (isAdvanced);

    resized();
}

void SettingsPanel::themeChanged()
{
    advancedModeButton.setColour (juce::ToggleButton::textColourId, ThemeManager::getInstance().getCurrentTheme().text);
    repaint();
}

void SettingsPanel::paint (juce::Graphics& g)    { g.fillAll (ThemeManager::getInstance().getCurrentTheme().background); }

void SettingsPanel::resized()
{
    auto area = getLocalBounds();
    advancedModeButton.setBounds (area.removeFromTop (40).removeFromRight (150).reduced (5));
    tabs.setBounds (area);

    if (deviceSelector != nullptr)
        deviceSelector->setBounds (audioPage.getLocalBounds().reduced (10));

    marketplaceContent.setSize (std::max (marketplacePage.getWidth(), 838) - 18, 1520);

    auto uiArea = uiPage.getLocalBounds().reduced (20);
    themeList.setBounds (uiArea.removeFromTop (40).removeFromLeft (200));
    scaleSlider.setBounds (uiArea.removeFromTop (40).removeFromLeft (300));

    auto options = sampleEditorPage.getLocalBounds().reduced (20);

    for (auto& option : sampleEditorOptions)
    {
        option.setBounds (options.removeFromTop (35));
        options.removeFromTop (10);
    }
}
