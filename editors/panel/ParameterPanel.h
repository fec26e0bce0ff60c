#pragma once

#include "editors/panel/SectionStates.h"
#include "widgets/rows/SectionPanel.h"

/** A panel of the dock that shows a preset as sections of rows, below "Expand All" and "Collapse All".
    Rows are made only while it is on the screen, and stay until it is given another preset. */
class ParameterPanel : public juce::Component,
                       protected juce::ValueTree::Listener,
                       private juce::ComponentMovementWatcher
{
public:
    ~ParameterPanel() override;

    /** The user has pressed a row; the key is what a control would be linked to. */
    std::function<void (const juce::String& key)> onParameterPicked;

    /** An invalid tree empties the panel. */
    void setPresetState (const juce::ValueTree& preset);
    void rebuildPropertyPanel();

    /** Also for the next session. */
    virtual void setAllSectionsOpen (bool shouldBeOpen);

    void paint (juce::Graphics&) override;

protected:
    ParameterPanel (const juce::String& name, SectionStates);

    /** Calls addSection() for each section of presetState, which is valid. */
    virtual void addSections() = 0;

    /** Takes the rows over. What the user left open or closed stays so; only a section that is new to them starts as given. */
    void addSection (const juce::String& title, const juce::Array<juce::PropertyComponent*>& rows, bool startsOpen);

    /** Works while the panel is hidden, too. */
    void openSection (const juce::String& title);

    void pick (const juce::String& key) const    { juce::NullCheckedInvocation::invoke (onParameterPicked, key); }
    void layOutSections (juce::Rectangle<int> area, int buttonIndent);

    juce::ValueTree presetState;
    SectionStates sectionStates;
    SectionPanel propertyPanel;

private:
    void buildIfShown();

    using ComponentMovementWatcher::componentMovedOrResized;
    using ComponentMovementWatcher::componentVisibilityChanged;

    void componentMovedOrResized (bool, bool) override {}
    void componentPeerChanged() override {}
    void componentVisibilityChanged() override    { buildIfShown(); }

    juce::TextButton expandButton { "Expand All" }, collapseButton { "Collapse All" };
    int scrollPosition = 0;
};
