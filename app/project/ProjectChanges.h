#pragma once

#include "model/instrument/InstrumentParameters.h"

class ProjectReload;
class VantrelAppParameters;
struct Pages;

/** Notices edits that the user would miss, and keeps designer and dock on the current preset. */
class ProjectChanges final : private juce::ValueTree::Listener,
                             private InstrumentParameters::Listener
{
public:
    ProjectChanges (juce::ValueTree liveProject, InstrumentParameters&, VantrelAppParameters&, Pages&, const ProjectReload&);
    ~ProjectChanges() override;

    /** From then on edits count. */
    void start()    { live.addListener (this); }

private:
    void valueTreePropertyChanged (juce::ValueTree&, const juce::Identifier&) override;
    void valueTreeChildAdded (juce::ValueTree& parent, juce::ValueTree& child) override            { childChanged (parent, child); }
    void valueTreeChildRemoved (juce::ValueTree& parent, juce::ValueTree& child, int) override     { childChanged (parent, child); }

    void valueTreeChildOrderChanged (juce::ValueTree& parent, int, int newIndex) override
    {
        childChanged (parent, parent.getChild (newIndex));
    }

    void childChanged (const juce::ValueTree& parent, const juce::ValueTree& child);
    void markUnsaved();

    void presetSelected (int) override        { showCurrentPreset(); }
    void presetAdded (int) override           { showCurrentPreset(); }
    void presetRemoved (int) override         { showCurrentPreset(); }
    void newInstrumentLoaded() override       { showCurrentPreset(); }
    void showCurrentPreset();

    juce::ValueTree live, shownPreset;
    InstrumentParameters& instrument;
    VantrelAppParameters& parameters;
    Pages& pages;
    const ProjectReload& reload;
};
