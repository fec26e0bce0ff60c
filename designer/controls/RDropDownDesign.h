#pragma once

#include "controls/RDropDown.h"
#include "designer/controls/DesignControl.h"

/** Lists the instrument's presets, the effect presets on disk, or the choices of the parameter it is linked to. */
class RDropDownDesign final : public DesignControl,
                              private juce::Value::Listener
{
public:
    explicit RDropDownDesign (juce::ValueTree controlNode);

    void rebuild() override;
    void setParameterValue (float value) override;

private:
    enum class Contents { presets, effectPresets, choices };

    Contents getContents() const;
    juce::StringArray getItems();
    void itemPicked();
    void nodeChanged (const juce::Identifier& property) override;
    void valueChanged (juce::Value&) override;

    RDropDown* dropDown = nullptr;
    juce::Array<juce::File> effectPresets; // those listed
    juce::Value selectedPreset;
};
