#pragma once

#include "designer/layers/LayerPanel.h"
#include "widgets/dialogs/AlertBox.h"
#include "widgets/rows/UndoStep.h"

/** The rows of the layer panel. */
class LayerPanelContent final : public juce::Component,
                                public juce::TooltipClient
{
public:
    using Item = LayerPanel::Item;
    using Listener = LayerPanel::Listener;

    void setItems (std::vector<Item> rows);
    void setSelectedLayer (int layerIndex)     { selectedLayer = layerIndex; repaint(); }
    int getSelectedLayer() const noexcept      { return selectedLayer; }

    /** Where the selected layer stands; empty when a collapsed group hides it. */
    juce::Rectangle<int> getSelectedRow() const;

    /** One of the layers shown stays. */
    bool canDelete() const;

    juce::ListenerList<Listener> listeners;

    void mouseMove (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;
    void mouseDoubleClick (const juce::MouseEvent&) override;
    void paint (juce::Graphics&) override;
    juce::String getTooltip() override;

private:
    enum class Area { none, handle, arrow, eye, lock, opacity, name };

    struct RowLayout
    {
        juce::Rectangle<int> bounds, handle, arrow, eye, lock, opacity, name;
    };

    /** A part of a row. */
    struct Place
    {
        int row = -1;
        Area area = Area::none;

        bool operator== (const Place& other) const noexcept    { return row == other.row && area == other.area; }
    };

    RowLayout getRowLayout (int row) const;
    Place findPlace (juce::Point<int> position) const;
    int findRow (juce::Point<int> position) const;
    bool isRow (int row) const    { return juce::isPositiveAndBelow (row, (int) items.size()); }

    // What the user does with a row; each takes a copy, since the answer to a report can be new rows
    void toggleVisible (Item);
    void toggleLocked (Item);
    void setOpacity (Item, float opacity);
    void rename (Item);
    void remove (Item);
    void showMenu (Item);
    void dragOpacity (int x);
    int getLastLayer() const;

    void drawRow (juce::Graphics&, int row) const;

    std::vector<Item> items;
    int selectedLayer = -1;
    Place hovered;
    int pressedRow = -1, dropRow = -1;
    std::optional<UndoStep> opacityStep; // while it is dragged
    AlertBox nameDialog;
};
