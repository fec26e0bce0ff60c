#pragma once

#include "app/project/MissingFiles.h"

class AudioModuleManager;
class DeviceCallback;
class PageBuilder;
class PageSwitcher;
class ProjectOperations;

/** Brings another project, which the live tree holds now, into engine and pages. */
class ProjectReload
{
public:
    ProjectReload (juce::ValueTree liveProject, AudioModuleManager&, DeviceCallback&, ProjectOperations&, PageBuilder&, PageSwitcher&, VantrelAppParameters&);

    /** Any thread. It happens a little later, when no page is in the middle of a click. */
    void request()                       { isRequested = true; }

    /** To be called often. */
    void runIfRequested();

    /** At once. A call from within does nothing. */
    void run();
    bool isRunning() const noexcept      { return isReloading; }

private:
    juce::ValueTree live;
    AudioModuleManager& engine;
    DeviceCallback& deviceCallback;
    ProjectOperations& projects;
    PageBuilder& pageBuilder;
    PageSwitcher& pageSwitcher;
    VantrelAppParameters& parameters;
    MissingFiles missingFiles { live, parameters };

    std::atomic<bool> isRequested { false };
    bool isReloading = false;
};
