#pragma once

#include "marketplace/MarketplaceSettings.h"
#include "widgets/themes/DarkTabs.h"
#include "widgets/themes/ThemeManager.h"

/** The settings page. Only the choice of audio and MIDI devices and the marketplace's tab have an effect, at once. */
class SettingsPanel final : public juce::Component,
                            private ThemeChangeListener,
                            private juce::ChangeListener
{
public:
    explicit SettingsPanel (juce::AudioDeviceManager&);
    ~SettingsPanel() override;

    /** Shows the options of the sample editor. */
    void setAdvancedMode (bool);

    /** The user may have chosen an audio device or MIDI inputs. */
    std::function<void()> onDevicesChanged;

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void themeChanged() override;
    void changeListenerCallback (juce::ChangeBroadcaster*) override;
    void addTabs();
    void createDeviceSelector();

    juce::AudioDeviceManager& devices;
    juce::ToggleButton advancedModeButton { "Advanced Mode" };

    juce::Component audioPage;
    std::unique_ptr<juce::AudioDeviceSelectorComponent> deviceSelector;

    juce::Component uiPage;
    juce::ComboBox themeList;
    juce::Slider scaleSlider { juce::Slider::LinearHorizontal, juce::Slider::TextBoxRight };

    MarketplaceSettings marketplaceContent;
    juce::Viewport marketplacePage;

    juce::Component sampleEditorPage;
    std::array<juce::ToggleButton, 3> sampleEditorOptions { juce::ToggleButton { "Show Advanced Sample Mapper" },
                                                            juce::ToggleButton { "Enable Multi-Select (Ctrl+Drag)" },
                                                            juce::ToggleButton { "Show Zoom Controls" } };

    std::array<juce::Label, 4> emptyPages;
    DarkTabs tabs { 32, 0.7 };
};
