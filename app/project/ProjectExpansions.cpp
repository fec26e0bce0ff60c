#include "app/project/ProjectExpansions.h"

#include "app/project/ProjectReload.h"
#include "projects/VantrelAppParameters.h"

/** A question that came at once would take the second press of a double click. */
static constexpr int questionDelayMs = 300;

ProjectExpansions::ProjectExpansions (juce::ValueTree liveProject, ExpansionManager& installed,
                                      VantrelAppParameters& appParameters, ProjectReload& projectReload)
    : manager (installed), runtime (std::move (liveProject), installed), parameters (appParameters), reload (projectReload)
{
}

void ProjectExpansions::expansionSelected (const Expansion* pack)
{
    stopTimer();

    if (runtime.wouldChangeProject (pack))
    {
        chosen = pack != nullptr ? std::optional (*pack) : std::nullopt;
        startTimer (questionDelayMs);
    }
    else
    {
        runtime.applyExpansionRuntime (pack); // which only tidies up
    }
}

void ProjectExpansions::timerCallback()
{
    if (juce::Component::getNumCurrentlyModalComponents() > 0) // one thing after the other
        return;

    stopTimer();

    if (! chosen.has_value())
        return alertBox.confirm ("Leave Expansion",
                                 "Go back to the project's own presets and interface?\n"
                                 "Changes made since an expansion was applied will be lost.",
                                 juce::MessageBoxIconType::WarningIcon, "OK", [this] { applyExpansionRuntime (nullptr); });

    const auto* consequence = runtime.wouldChangeProject (nullptr)
                                ? "Changes made since the last expansion was applied will be lost."
                                : "The project keeps its own: click below the last pack to go back to them.";

    alertBox.confirm ("Apply Expansion",
                      "Use the presets and the interface of \"" + chosen->name + "\" in this project?\n" + consequence,
                      juce::MessageBoxIconType::WarningIcon, "OK", [this, folderName = chosen->folder.getFileName()]
    {
        if (const auto* pack = manager.getExpansion (manager.findExpansion (folderName, {})))
            applyExpansionRuntime (pack);
    });
}

void ProjectExpansions::applyExpansionRuntime (const Expansion* pack)
{
    if (! runtime.applyExpansionRuntime (pack))
        return;

    parameters.hasUnsavedChanges = true;
    parameters.updateWindowTitle();
    reload.request (ProjectReload::Page::stay);
}

void ProjectExpansions::applyPersistedExpansionRuntimeIfNeeded()
{
    stopTimer(); // the question was about the project that is gone

    const auto wasUnsaved = parameters.hasUnsavedChanges.load();
    runtime.applyPersistedExpansionRuntimeIfNeeded();

    if (parameters.hasUnsavedChanges.exchange (wasUnsaved) != wasUnsaved)
        parameters.updateWindowTitle();
}
