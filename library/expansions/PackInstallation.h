#pragma once

#include "library/expansions/ExpansionManager.h"
#include "library/expansions/UnpackedPackage.h"

/** Installs packages while the window answers, one at a time. When it goes, what is under way stops and leaves nothing.
    Message thread. */
class PackInstallation final : private juce::Thread,
                               private juce::AsyncUpdater
{
public:
    explicit PackInstallation (ExpansionManager& managerToUse) : Thread ("Pack installation"), manager (managerToUse) {}
    ~PackInstallation() override;

    /** Not while another one is running. */
    void start (const juce::File& package);

    /** The package's name; empty when none is being installed. */
    juce::String getName() const    { return package.getFileNameWithoutExtension(); }

    /** Why the last one failed, told once. */
    juce::String takeError()        { return std::exchange (error, {}); }

    /** An installed pack is the one that the manager has selected. */
    std::function<void (bool isInstalled)> onFinished;

private:
    void run() override;
    void handleAsyncUpdate() override;

    ExpansionManager& manager;
    juce::File package, folder;
    std::unique_ptr<UnpackedPackage> unpacked;
    juce::String error;
};
