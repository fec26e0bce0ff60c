#pragma once

#include "mapping/zones/KeyRangeOverlay.h"
#include "mapping/zones/ZoneLettering.h"
#include "model/instrument/LayerParameters.h"

/** The surface of the zone map, inside its viewport: shows a layer's zones and lets the mouse select and drag them. */
class ZoneCanvas final : public juce::Component,
                         public juce::TooltipClient
{
public:
    explicit ZoneCanvas (juce::Viewport& viewportToPan);

    /** One zone for each sample that the layer has now. It may be null. */
    void showLayer (LayerParameters*);

    void setGrid (const ZoneGrid&);
    const ZoneGrid& getGrid() const noexcept    { return grid; }

    /** Puts the zones where their samples' ranges are; repaints only those that moved. */
    void placeZones();

    /** They are highlighted and in front, the first one before all. */
    void setSelectedZones (const std::vector<int>& indices);

    /** The first one; null for none. */
    SampleParameters* getSelectedSample() const;

    int getNumZones() const noexcept                        { return (int) zones.size(); }
    juce::Rectangle<int> getZoneBounds (int index) const    { return zones.at ((size_t) index).bounds; }

    /** With Ctrl or Cmd the press adds to the selection. */
    std::function<void (int index, bool addsToSelection)> onZonePressed;
    std::function<void (const std::vector<int>& indices)> onZonesLassoed;

    void paint (juce::Graphics&) override;
    void mouseMove (const juce::MouseEvent&) override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;
    bool keyPressed (const juce::KeyPress&) override;
    bool keyStateChanged (bool) override;
    void focusLost (FocusChangeType) override    { setSpaceHeld (false); }
    juce::String getTooltip() override;

private:
    bool hasZone (int index) const noexcept    { return juce::isPositiveAndBelow (index, zones.size()); }
    int findZoneAt (juce::Point<int>) const;
    void paintKeys (juce::Graphics&) const;
    void paintZones (juce::Graphics&);
    void setSpaceHeld (bool);
    void showCursor (juce::Point<int> position);

    juce::Viewport& viewport;
    juce::WeakReference<LayerParameters> layer;
    ZoneGrid grid;
    ZoneLettering lettering;
    std::vector<KeyRangeOverlay> zones;
    std::vector<int> backToFront;
    int firstSelected = -1;

    std::optional<ZoneDrag> drag;
    std::optional<juce::Rectangle<int>> lasso;
    std::optional<int> panAnchorX; // the place on the canvas that stays under the mouse
    bool spaceHeld = false;
};
