#pragma once

#include "export/ExportDestination.h"

/** Packs the project into PluginData.rom, and for an installer build makes what customers get of the plug-ins that stand.
    The message thread may read how far it is at any time. */
class ResourceExportThread final : public juce::Thread
{
public:
    ResourceExportThread (std::shared_ptr<ExportContext>, const ExportPlatform&, RMemoryLog&);
    ~ResourceExportThread() override;

    juce::String getStatus() const;
    std::atomic<double> progress { 0.0 };
    std::atomic<bool> success { false }; // once it is set, the context's summary is complete

    /** After the success. Older files wait for this: without it they come back when the thread is stopped. */
    void keep();

    /** Also true without that once the result is published, which can't be taken back. */
    bool isFinal() const    { return isKept; }

private:
    void run() override;
    bool writeContainer (const juce::File&);
    bool runQuickRoute();
    bool runInstallerRoute();

    void placeContainer (const juce::TemporaryFile&);
    bool deliverWindowsPackage();
    void makeInstallers();
    juce::String publishPackage();
    void install();
    void writeFinalReport();

    void setStatus (const juce::String&, std::optional<double> newProgress = {});
    bool fail (const juce::String& statusText, const juce::String& logLine);
    juce::File getOutput (const juce::String& ending) const;
    juce::File getDataFolder() const;

    const std::shared_ptr<ExportContext> context;
    const ExportPlatform platform;
    const ExportJob job;
    Replacements replacements;
    std::atomic<bool> isKept { false };
    juce::CriticalSection statusLock;
    juce::String status;
};
