#pragma once

#include "model/IDs.h"

class GUIView;

/** Shows, fades, locks and stacks the controls as their layers, tabs and panels say; opens and closes panels. */
class CanvasVisibility
{
public:
    explicit CanvasVisibility (GUIView& canvasToShow) : canvas (canvasToShow) {}

    void update();

    /** True for a property that decides what is shown. */
    static bool dependsOn (const juce::ValueTree& node, const juce::Identifier& property);

    /** Something that decides what is shown has changed in the tree: updates at once, or later during a pause or an undo. */
    void changed();
    void catchUp();
    bool isOutdated() const noexcept    { return isOld; }

    /** For edits of many nodes: the canvas follows once, when it ends. */
    struct Pause
    {
        explicit Pause (CanvasVisibility& visibilityToPause) : visibility (visibilityToPause)    { ++visibility.numPauses; }
        ~Pause()
        {
            --visibility.numPauses;
            visibility.catchUp();
        }

        CanvasVisibility& visibility;

        JUCE_DECLARE_NON_COPYABLE (Pause)
    };

    /** Undoable unless the interface is being tried out; opens no transaction. */
    void togglePanel (const juce::String& panelId, bool show);

    /** The same for the browsers of a mode; what has opened them goes off. */
    void closeBrowsers (const juce::String& mode);

    // Only in preview and test mode
    void buttonToggled (int compIndex, bool isOn)    { controlToggled (IDs::BUTTON, compIndex, isOn); }
    void labelToggled (int compIndex, bool isOn)     { controlToggled (IDs::LABEL, compIndex, isOn); }
    void staticImageToggled (int compIndex, bool isOn);

    /** The controls in tabs and panels that have left the interface stay on it, outside of them. Undoable; opens no transaction. */
    void releaseMembers (const juce::ValueTree& removedNode);

private:
    void controlToggled (const juce::Identifier& type, int compIndex, bool isOn);
    void showBrowsers (const juce::String& mode, bool show);
    bool isWaiting() const;
    juce::UndoManager* getHistory() const;

    GUIView& canvas;
    int numPauses = 0;
    bool isOld = false;
};
