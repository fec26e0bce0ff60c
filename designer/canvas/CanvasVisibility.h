#pragma once

class GUIView;

/** Shows, fades, locks and stacks the controls as their layers, tabs and panels say; opens and closes panels. */
class CanvasVisibility
{
public:
    explicit CanvasVisibility (GUIView& canvasToShow) : canvas (canvasToShow) {}

    void update();

    /** Undoable; opens no transaction. */
    void togglePanel (const juce::String& panelId, bool show);

    // Only in preview and test mode
    void buttonToggled (int compIndex, bool isOn);
    void labelToggled (int compIndex, bool isOn);
    void staticImageToggled (int compIndex, bool isOn);

private:
    GUIView& canvas;
};
