#pragma once

#include "designer/canvas/ControlCreation.h"

/** Takes what the designer's browsers let the user drop onto the canvas. */
class CanvasDrops
{
public:
    explicit CanvasDrops (GUIView& canvasToFill) : canvas (canvasToFill) {}

    static bool accepts (const juce::var& description);

    /** The number by which a drag from the component browser names what it adds; never 0. */
    static int getComponentId (NewControl);

    void drop (const juce::var& description, juce::Point<int> position);

    /** The names of what a tabbed container and a panel offer to add. */
    static juce::StringArray getTabMenu();
    static juce::StringArray getPanelMenu();

    /** The new control becomes a member of the tab or panel. kind is its place in the menu, from 1 for a tab and from 0
        for a panel. */
    void addComponentToTab (int containerCompIndex, int tabIndex, int kind);
    void addAssetToPanel (const juce::String& panelId, int kind, int x, int y);

private:
    void dropTemplate (const juce::var& description, juce::Point<int> position);
    void dropComponent (const juce::var& description, juce::Point<int> position);
    void dropAsset (const juce::var& description, juce::Point<int> position);
    void dropImage (const juce::var& description, const juce::File& file, juce::Point<int> position);
    void setBackground (const juce::File& picture);
    juce::ValueTree findKnobStateAt (juce::Point<int> position) const;

    GUIView& canvas;
};
