#pragma once

class GUIView;

/** What lies at a place on the canvas: the open page of a tabbed container, a panel, or the canvas itself. New controls
    that are put there belong to it. */
class ContainerPlace
{
public:
    ContainerPlace (const GUIView&, juce::Point<int> position);

    /** Containers themselves lie in none. */
    void add (juce::ValueTree control, juce::UndoManager*) const;

    /** Leaves members with their container when that is copied too. Before the copies are on the canvas. */
    void addCopies (const std::vector<juce::ValueTree>& copies) const;

    /** Where controls that cover this area go: below the tabs, which they would hide, and on the page or panel if they fit there. */
    juce::Point<int> getFreePosition (juce::Rectangle<int> controls) const;

private:
    const juce::Point<int> position;
    juce::Rectangle<int> page; // empty on the canvas itself
    juce::Identifier membership; // null on the canvas itself
    juce::String id;
};
