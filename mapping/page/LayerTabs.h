#pragma once

class InstrumentParameters;

/** A tab for each layer of the current preset. A tab's menu moves, deletes and adds layers. */
class LayerTabs final : public juce::TabbedButtonBar
{
public:
    explicit LayerTabs (InstrumentParameters&);

    /** Shows the layers as they are now, with this one in front. */
    void loadLayerTabs (int currentLayer);

    juce::PopupMenu createLayerActionsMenu (int layer);

    /** By the user. */
    std::function<void (int layer)> onLayerChosen;

private:
    void currentTabChanged (int index, const juce::String&) override;
    void popupMenuClickOnTab (int index, const juce::String&) override;

    InstrumentParameters& instrument;
    bool isLoading = false;
};
