#pragma once

#include "export/BuildThread.h"
#include "export/ProjectReader.h"
#include "export/compile/ServerExportClient.h"
#include "export/dialogs/ExportQuestions.h"
#include "export/dialogs/ExportSettingsWindow.h"
#include "export/dialogs/ExportStatusWindow.h"
#include "export/installer/ResourceExportThread.h"
#include "widgets/dialogs/FileDialog.h"

/** Takes the user through an export, one at a time: asks for the settings and a folder, has the plug-in built in the
    background and shows how that goes. Message thread. */
class ExportManager final : private juce::Timer
{
public:
    explicit ExportManager (const juce::String& userId, ExportPlatform = ExportPlatform::getCurrent());
    ~ExportManager() override;

    /** Works on a copy of the project, which gets back only the names and the type that the user has confirmed. Does nothing as
        long as another export is open; one that only waits for its folder to be chosen is given up. */
    void beginExport (juce::Component* parent, const juce::ValueTree& project, const juce::Image& screenshot);

    /** At once when no export runs; else the user is asked whether to cancel it. */
    void askBeforeQuitting (std::function<void()> quit);

    /** For "Build Installer". The folder doesn't exist when the user has cancelled. */
    using FolderChosen = std::function<void (const juce::File&)>;
    std::function<void (FolderChosen)> chooseFolder = [this] (auto onChosen)
    {
        launchFolderChooser (std::move (onChosen));
    };

    ExportState getState() const             { return state; }
    juce::String getReport() const           { return exportLog.getText(); }
    ExportStatusWindow* getStatusWindow()    { return statusWindow.get(); }
    ServerExportClient& getServerClient()    { return serverClient; }

    std::function<void (const ExportContext&)> onExportToPlayground;

private:
    void settingsChosen (int result, juce::ValueTree project);
    void launchFolderChooser (FolderChosen);
    void exportToFolder (const juce::File&);
    void askAboutAppliedPack();
    void askBeforeReplacing();
    void askBeforePublishing();
    void buildInstaller();
    void readProject();
    void askAboutMissingSamples();
    void replaceAndBuild();
    void doQuickExport();
    void doPublishExport();
    void doExportToPlayground();
    void showStatusWindow();
    void fail (const juce::String& error);

    void leaveRun();
    void continueOnceOthersEnded (std::function<void()> nextStep);
    void startBuild();
    void buildReported (const BuildThread::Report&);
    void startResourceExport();
    void timerCallback() override;
    void followServerExport();
    void followResourceExport();
    double calcProgress() const;
    void cancel();
    void log (const juce::String& text)    { exportLog.message ("Export", text); }

    const ExportPlatform platform;
    RMemoryLog exportLog;
    ServerExportClient serverClient;
    std::shared_ptr<ExportContext> context; // threads of a cancelled export keep theirs
    ExportState state = ExportState::idle;
    double buildProgress = 0.0;
    int runNumber = 0; // a report of an older run is dropped

    std::unique_ptr<ExportSettingsWindow> settingsWindow;
    std::unique_ptr<ExportStatusWindow> statusWindow;
    std::unique_ptr<FileDialog> folderChooser;
    ExportQuestions questions;
    std::unique_ptr<ProjectReader> projectReader;
    std::unique_ptr<BuildThread> buildThread;
    std::unique_ptr<ResourceExportThread> resourceThread;
    std::vector<std::unique_ptr<juce::Thread>> retiredThreads; // of earlier exports, until they have ended
    std::function<void()> waitingStep;                         // for that end: they may still write to the same places

    JUCE_DECLARE_WEAK_REFERENCEABLE (ExportManager)
};
