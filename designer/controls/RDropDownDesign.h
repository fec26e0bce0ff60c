#pragma once

#include "controls/RDropDown.h"
#include "designer/controls/DesignControl.h"
#include "model/links/LinkedValue.h"

/** Lists the instrument's presets, the effect presets on disk, or the choices of the parameter it is linked to. */
class RDropDownDesign final : public DesignControl
{
public:
    explicit RDropDownDesign (juce::ValueTree controlNode);

    void rebuild() override;
    void setParameterValue (float value) override;

private:
    enum class Contents { presets, effectPresets, choices };

    /** Fills the list anew a moment after presets were added, removed, moved, renamed or selected. */
    struct PresetWatch final : juce::ValueTree::Listener, juce::AsyncUpdater
    {
        explicit PresetWatch (RDropDownDesign&);
        ~PresetWatch() override    { instrument.removeListener (this); }

        void valueTreePropertyChanged (juce::ValueTree&, const juce::Identifier&) override;
        void valueTreeChildAdded (juce::ValueTree& parent, juce::ValueTree&) override           { childrenChanged (parent); }
        void valueTreeChildRemoved (juce::ValueTree& parent, juce::ValueTree&, int) override    { childrenChanged (parent); }
        void valueTreeChildOrderChanged (juce::ValueTree& parent, int, int) override            { childrenChanged (parent); }
        void childrenChanged (const juce::ValueTree& parent);
        void handleAsyncUpdate() override;

        RDropDownDesign& design;
        juce::ValueTree instrument;
    };

    Contents getContents() const;
    std::vector<LinkedChoice> getItems();
    void itemPicked();
    void nodeChanged (const juce::Identifier& property) override;
    void fillList();

    RDropDown* dropDown = nullptr;
    std::vector<LinkedChoice> items;       // those listed
    juce::Array<juce::File> effectPresets; // the same, when they are that
    PresetWatch presets { *this };
};
