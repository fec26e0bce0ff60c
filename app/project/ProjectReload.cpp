#include "app/project/ProjectReload.h"

#include "app/PageBuilder.h"
#include "app/audio/DeviceCallback.h"
#include "app/pages/PageSwitcher.h"
#include "app/project/ProjectOperations.h"
#include "engine/AudioModuleManager.h"
#include "projects/VantrelAppParameters.h"
#include "services/TraceFiles.h"

ProjectReload::ProjectReload (juce::ValueTree liveProject, AudioModuleManager& engineToLoad, DeviceCallback& callback,
                              ProjectOperations& operations, PageBuilder& builder, PageSwitcher& switcher,
                              VantrelAppParameters& appParameters)
    : live (std::move (liveProject)), engine (engineToLoad), deviceCallback (callback), projects (operations),
      pageBuilder (builder), pageSwitcher (switcher), parameters (appParameters)
{
}

void ProjectReload::timerCallback()
{
    stopTimer();
    appendProjectOpenTrace ("timerCallback consuming loadProjectFlag");

    const auto wasUnsaved = parameters.hasUnsavedChanges.load();
    run();

    // pages may write what they correct, or what was missing; that is no work of the user's
    parameters.hasUnsavedChanges = wasUnsaved;
    parameters.updateWindowTitle();
}

static void trace (const juce::String& step)    { appendProjectOpenTrace ("reloadSampler " + step); }
static juce::String toText (bool value)         { return value ? "true" : "false"; }

void ProjectReload::run()
{
    if (isReloading)
        return;

    const juce::ScopedValueSetter<bool> setter (isReloading, true);
    const DeviceCallback::InstrumentMute mute (deviceCallback);
    trace ("begin");

    const auto instrument = live.getChildWithName (IDs::INSTRUMENT);
    trace ("got instrument state valid=" + toText (instrument.isValid()));

    engine.samplerProcessor.loadPreset (instrument);
    trace ("loadPreset done");

    missingFiles.forget();

    if (std::exchange (projects.shouldCheckMissingFiles, false))
        missingFiles.check();

    engine.samplerProcessor.reloadSamplesSoon();
    trace ("reloadSamples done");
    trace ("current preset valid=" + toText (engine.instrumentParameters.getCurrentPreset() != nullptr));

    engine.chooseModuleType();
    trace ("checkForMissingSamples done");

    pageBuilder.buildProjectPages ([] (const char* step) { trace (step); });
    pageBuilder.addProjectPages();
    trace ("child components reattached");

    const auto hasInterface = live.getChildWithName (IDs::GUI).getNumChildren() > 0;
    const auto showsDesigner = std::exchange (nextPage, Page::designer) == Page::designer && hasInterface;
    pageSwitcher.setPage (showsDesigner ? AppNavigation::guiDesignerPage : pageSwitcher.getCurrentPage());
    trace ("setPage done");

    pageSwitcher.layOut();
    trace ("resized done");
    trace ("end");
}
