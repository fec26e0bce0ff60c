#pragma once

#include "widgets/dialogs/AlertBox.h"

class GUIView;

/** Saves controls as interface templates, files that the template browser lists, and puts them on the canvas again. */
class CanvasTemplates
{
public:
    explicit CanvasTemplates (GUIView& canvasToUse) : canvas (canvasToUse) {}

    /** Asks for a name, and before a template of that name is replaced. Says so when nothing was saved. */
    void saveSelection();

    /** The corner of all that the template holds goes there. */
    void paste (const juce::ValueTree& templateTree, juce::Point<int> position);

private:
    void save (const juce::File&);
    void reportFailure (const juce::String& reason);
    juce::Image createThumbnail (const std::vector<juce::ValueTree>& shown, juce::Rectangle<int> area);

    GUIView& canvas;
    AlertBox dialog;
};
