#include "app/project/ProjectChanges.h"

#include "app/pages/Pages.h"
#include "app/project/ProjectReload.h"
#include "projects/UnsavedChanges.h"
#include "projects/VantrelAppParameters.h"

ProjectChanges::ProjectChanges (juce::ValueTree liveProject, InstrumentParameters& instrumentToFollow, VantrelAppParameters& appParameters,
                                Pages& allPages, const ProjectReload& projectReload)
    : live (std::move (liveProject)), instrument (instrumentToFollow), parameters (appParameters), pages (allPages), reload (projectReload)
{
    instrument.addListener (this);
}

ProjectChanges::~ProjectChanges()
{
    instrument.removeListener (this);
    live.removeListener (this);
}

void ProjectChanges::valueTreePropertyChanged (juce::ValueTree& changed, const juce::Identifier& property)
{
    if (isUnsavedWork (changed, property))
        markUnsaved();
}

void ProjectChanges::childChanged (const juce::ValueTree& parent, const juce::ValueTree& child)
{
    if (isUnsavedWork (parent, child))
        markUnsaved();
}

void ProjectChanges::markUnsaved()
{
    if (! reload.isRunning() && ! parameters.hasUnsavedChanges.exchange (true))
        parameters.updateWindowTitle();
}

void ProjectChanges::showCurrentPreset()
{
    auto* preset = instrument.getCurrentPreset();

    if (reload.isRunning() || preset == nullptr || std::exchange (shownPreset, preset->getPresetState()) == preset->getPresetState())
        return;

    if (pages.guiDesigner != nullptr)
        pages.guiDesigner->setCurrentPreset (preset);

    if (pages.rightDockPanel != nullptr)
    {
        pages.rightDockPanel->setFXPresetState (preset->getPresetState());
        pages.rightDockPanel->setSynthPresetState (preset->getPresetState());
    }
}
