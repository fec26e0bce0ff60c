#include "library/expansions/PackInstallation.h"

PackInstallation::~PackInstallation()
{
    stopThread (-1);
    cancelPendingUpdate();
}

void PackInstallation::start (const juce::File& packageToInstall)
{
    if (getName().isNotEmpty())
        return;

    package = packageToInstall;
    folder = manager.expansionsFolder;
    startThread();
}

void PackInstallation::run()
{
    unpacked = std::make_unique<UnpackedPackage> (package, folder, [this] { return threadShouldExit(); });

    if (! threadShouldExit())
        triggerAsyncUpdate();
}

void PackInstallation::handleAsyncUpdate()
{
    stopThread (-1); // it is past its work
    package = juce::File();

    juce::String problem;
    const auto isInstalled = manager.install (*std::exchange (unpacked, {}), &problem) != nullptr;

    if (! isInstalled)
        error = problem.isNotEmpty() ? problem : "Vantrel could not install this expansion package.";

    juce::NullCheckedInvocation::invoke (onFinished, isInstalled);
}
