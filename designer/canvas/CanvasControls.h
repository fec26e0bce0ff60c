#pragma once

#include "designer/controls/DesignControl.h"
#include "model/interface/ControlKinds.h"

class GUIView;

/** When a canvas decodes the film strips of its knobs and VU meters and its background, which is most of what building it costs. */
enum class LargePictures { now, later };

/** The design controls on the canvas, one for each control of the interface. */
class CanvasControls
{
public:
    CanvasControls (GUIView&, juce::MidiKeyboardState* keyboardState, LargePictures);

    /** Builds the design control of a node that is among the interface's, and shows it in front of the others. */
    void load (const juce::ValueTree& controlNode);

    /** Completes the controls whose film strips were left for later. False when none were. */
    bool loadFilmStrips();

    void remove (const juce::ValueTree& controlNode);
    void clear();

    /** Null when there is none. */
    DesignControl* find (const juce::ValueTree& controlNode) const;

    /** All of a kind, the oldest first. */
    std::vector<DesignControl*> getAll (ControlType) const;
    const std::vector<std::unique_ptr<DesignControl>>& getAll() const noexcept    { return controls; }

    /** Writes each control's position among its kind into its node. Visual EQs, browsers and LEDs keep the number they have. */
    void renumber (ControlType);

    /** Puts every control where its node says. */
    void placeAll();
    static void place (DesignControl&);

private:
    GUIView& canvas;
    juce::MidiKeyboardState* const keyboardState;
    bool filmStripsWait;
    std::vector<std::unique_ptr<DesignControl>> controls; // in the order they were loaded
};
