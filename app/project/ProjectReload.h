#pragma once

#include "app/project/MissingFilesCheck.h"

class AudioModuleManager;
class DeviceCallback;
class PageBuilder;
class PageSwitcher;
class ProjectOperations;

/** Brings another project, which the live tree holds now, into engine and pages. */
class ProjectReload final : private juce::Timer
{
public:
    ProjectReload (juce::ValueTree liveProject, AudioModuleManager&, DeviceCallback&, ProjectOperations&, PageBuilder&,
                   PageSwitcher&, VantrelAppParameters&);

    enum class Page { designer, stay };

    /** It happens a little later, when no page is in the middle of a click. */
    void request (Page page = Page::designer)    { nextPage = page; startTimer (delayMs); }

    /** At once. A call from within does nothing. */
    void run();
    bool isRunning() const noexcept      { return isReloading; }

    MissingFilesCheck& getMissingFiles()      { return missingFiles; }

private:
    static constexpr int delayMs = 33;

    void timerCallback() override;

    juce::ValueTree live;
    AudioModuleManager& engine;
    DeviceCallback& deviceCallback;
    ProjectOperations& projects;
    PageBuilder& pageBuilder;
    PageSwitcher& pageSwitcher;
    VantrelAppParameters& parameters;
    MissingFilesCheck missingFiles { live, parameters };

    bool isReloading = false;
    Page nextPage = Page::designer;
};
