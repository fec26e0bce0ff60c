#pragma once

/** The column of tools on the right. */
class RightDockPanel final : public juce::Component
{
public:
    enum ConnectMode { connectOff, connectEffect, connectSynth, connectSample };

    std::function<void (int tab)> onTabChanged;
    std::function<void()> onHideRequested;
    std::function<void (juce::String key)> onParameterPicked;
    std::function<void (bool isArmed, ConnectMode)> onConnectModeChanged;

    void setConnectMode (ConnectMode newMode)    { mode = newMode; }
    ConnectMode getConnectMode() const           { return mode; }
    bool isConnectArmed() const                  { return armed; }

    void setConnectArmed (bool shouldBeArmed)
    {
        if (armed == shouldBeArmed)
            return;

        armed = shouldBeArmed;

        if (onConnectModeChanged != nullptr)
            onConnectModeChanged (armed, mode);
    }

    /** Not owned. */
    void setLayersContent (juce::Component*) {}

    void setFXPresetState (const juce::ValueTree&) {}
    void setSynthPresetState (const juce::ValueTree&) {}

    /** Shows the synthesiser parameter that a control is linked to. */
    void navigateToSynthParameter (const juce::String& /*linkID*/) {}

private:
    bool armed = false;
    ConnectMode mode = connectOff;
};
