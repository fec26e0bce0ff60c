#pragma once

#include "app/dock/DockColumnLayout.h"
#include "editors/effects/FXEditorPanel.h"
#include "editors/synth/SynthEditorPanel.h"
#include "widgets/themes/DarkTabs.h"

/** The column of tools on the right, one tab for each kind. What the set functions take belongs to others, and may go at any time. */
class RightDockPanel final : public juce::Component,
                             private juce::ChangeListener
{
public:
    enum Tab { layersTab, uiEditorTab, sampleEditorTab, fxEditorTab, synthEditorTab };
    enum ConnectMode { connectOff, connectEffect, connectSynth, connectSample };

    static constexpr int preferredWidth = 460;

    RightDockPanel();
    ~RightDockPanel() override;

    /** The user has chosen another tab. */
    std::function<void (int tab)> onTabChanged;
    std::function<void()> onHideRequested;
    std::function<void (juce::String key)> onParameterPicked;
    std::function<void (bool isArmed, ConnectMode)> onConnectModeChanged;

    Tab getTab() const    { return (Tab) tabs.getCurrentTabIndex(); }
    void showTab (Tab);

    void setLayersContent (juce::Component*);

    /** The parts of the tab "UI Editor"; see DockColumnLayout. */
    void setGuiUIPropertiesLayout (juce::Component* header, int headerHeight, juce::Component* second, int secondHeight,
                                   juce::Component* body, juce::Component* footer, int footerHeight);

    /** Those of "Sample Editor". Without any, it asks for a sample. */
    void setSampleEditorLayout (juce::Component* header, int headerHeight, juce::Component* second, int secondHeight,
                                juce::Component* body, juce::Component* footer, int footerHeight);

    void setFXPresetState (const juce::ValueTree& preset)               { fxPanel.setPresetState (preset); }
    void setSynthPresetState (const juce::ValueTree& preset)            { synthPanel.setPresetState (preset); }
    FXEditorPanel& getFXPanel() noexcept                                { return fxPanel; }
    SynthEditorPanel& getSynthPanel() noexcept                          { return synthPanel; }

    /** While armed, the next parameter picked is linked to the chosen control. The mode says which panel it comes from. */
    void setConnectMode (ConnectMode);
    void setConnectArmed (bool);
    ConnectMode getConnectMode() const    { return mode; }
    bool isConnectArmed() const           { return isArmed; }

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    /** The page of a tab: gives its panel all of the room but a strip below, where the switch for connecting is. */
    struct Page final : public juce::Component
    {
        void paint (juce::Graphics&) override;
        void resized() override;

        SafePointer<juce::Component> content, connectButton;
    };

    void changeListenerCallback (juce::ChangeBroadcaster*) override;
    void addConnectButton (Page&, juce::ToggleButton&, ConnectMode);
    void showConnectState();

    static constexpr int tabBarDepth = 28;

    Page layersPage, uiEditorPage, sampleEditorPage, fxEditorPage, synthEditorPage;
    DockColumnLayout uiColumn, sampleColumn;
    juce::Label sampleHint { {}, "SELECT A SAMPLE TO EDIT PROPERTIES" };
    FXEditorPanel fxPanel;
    SynthEditorPanel synthPanel;
    juce::ToggleButton fxConnectButton { "Connect" }, synthConnectButton { "Connect" };
    DarkTabs tabs { tabBarDepth, 0.5 };
    juce::TextButton hideButton { "Hide" };

    bool isArmed = false;
    ConnectMode mode = connectOff;
};
