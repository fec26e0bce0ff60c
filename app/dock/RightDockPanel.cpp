#include "app/dock/RightDockPanel.h"

#include "widgets/themes/Palette.h"

static const juce::Colour background (0xff1a1a1a);

RightDockPanel::RightDockPanel()
{
    const auto addTab = [this] (const char* name, Page& page, juce::Component* content)
    {
        tabs.addPage (name, page);
        page.content = content;

        if (content != nullptr)
            page.addAndMakeVisible (*content);
    };

    addTab ("Layers", layersPage, nullptr);
    addTab ("UI Editor", uiEditorPage, &uiColumn);
    addTab ("Sample Editor", sampleEditorPage, &sampleColumn);
    addTab ("FX Editor", fxEditorPage, &fxPanel);
    addTab ("Synth Editor", synthEditorPage, &synthPanel);

    showTab (uiEditorTab);

    sampleHint.setJustificationType (juce::Justification::centred);
    sampleHint.setColour (juce::Label::textColourId, juce::Colour (0xff888888));
    sampleEditorPage.addAndMakeVisible (sampleHint);

    addConnectButton (fxEditorPage, fxConnectButton, connectEffect);
    addConnectButton (synthEditorPage, synthConnectButton, connectSynth);

    fxPanel.onParameterPicked = [this] (const juce::String& key)
    {
        if (onParameterPicked != nullptr)
            onParameterPicked (key);
    };

    synthPanel.onParameterPicked = fxPanel.onParameterPicked;

    hideButton.onClick = [this]
    {
        if (onHideRequested != nullptr)
            onHideRequested();
    };

    addAndMakeVisible (tabs);
    addAndMakeVisible (hideButton);
    tabs.getTabbedButtonBar().addChangeListener (this);
    setOpaque (true);
}

RightDockPanel::~RightDockPanel()    { tabs.getTabbedButtonBar().removeChangeListener (this); }

//==============================================================================
void RightDockPanel::showTab (Tab tab)
{
    tabs.getTabbedButtonBar().setCurrentTabIndex (tab, false); // only the user's choice is reported
}

void RightDockPanel::changeListenerCallback (juce::ChangeBroadcaster*)
{
    if (onTabChanged != nullptr)
        onTabChanged (getTab());
}

void RightDockPanel::setLayersContent (juce::Component* content)
{
    if (layersPage.content == content)
        return;

    layersPage.removeAllChildren();
    layersPage.content = content;

    if (content != nullptr)
        layersPage.addAndMakeVisible (*content);

    layersPage.resized();
}

void RightDockPanel::setGuiUIPropertiesLayout (juce::Component* header, int headerHeight, juce::Component* second, int secondHeight,
                                               juce::Component* body, juce::Component* footer, int footerHeight)
{
    uiColumn.setComponents (header, headerHeight, second, secondHeight, body, footer, footerHeight);
}

void RightDockPanel::setSampleEditorLayout (juce::Component* header, int headerHeight, juce::Component* second, int secondHeight,
                                            juce::Component* body, juce::Component* footer, int footerHeight)
{
    sampleColumn.setComponents (header, headerHeight, second, secondHeight, body, footer, footerHeight);
    sampleHint.setVisible (sampleColumn.isEmpty());
}

//==============================================================================
void RightDockPanel::addConnectButton (Page& page, juce::ToggleButton& button, ConnectMode modeOfPage)
{
    button.onClick = [this, &button, modeOfPage]
    {
        const auto isOn = button.getToggleState(); // before the mode changes it
        setConnectMode (modeOfPage);
        setConnectArmed (isOn);
    };

    page.connectButton = &button;
    page.addAndMakeVisible (button);
}

void RightDockPanel::setConnectMode (ConnectMode newMode)
{
    mode = newMode;
    showConnectState();
}

void RightDockPanel::setConnectArmed (bool shouldBeArmed)
{
    if (std::exchange (isArmed, shouldBeArmed) == shouldBeArmed)
        return;

    showConnectState();

    if (onConnectModeChanged != nullptr)
        onConnectModeChanged (isArmed, mode);
}

void RightDockPanel::showConnectState()
{
    fxConnectButton.setToggleState (isArmed && mode == connectEffect, juce::dontSendNotification);
    synthConnectButton.setToggleState (isArmed && mode == connectSynth, juce::dontSendNotification);
}

//==============================================================================
void RightDockPanel::paint (juce::Graphics& g)    { g.fillAll (background); }

void RightDockPanel::resized()
{
    auto area = getLocalBounds();
    auto buttonColumn = area.removeFromRight (60);
    tabs.setBounds (area);
    hideButton.setBounds (buttonColumn.removeFromTop (tabBarDepth).reduced (4));
    sampleHint.setBounds (sampleEditorPage.getLocalBounds().reduced (10));
}

void RightDockPanel::Page::paint (juce::Graphics& g)    { g.fillAll (background); }

void RightDockPanel::Page::resized()
{
    auto area = getLocalBounds();

    if (connectButton != nullptr)
        connectButton->setBounds (area.removeFromBottom (36).reduced (8, 4));

    if (content != nullptr)
        content->setBounds (area);
}
