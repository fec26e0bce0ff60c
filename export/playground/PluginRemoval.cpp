#include "export/playground/PluginRemoval.h"

#if JUCE_LINUX

#include <juce_events/native/juce_EventLoopInternal_linux.h>

#include <fcntl.h>
#include <sys/eventfd.h>
#include <unistd.h>

static int getHighestSocket()
{
    const auto sockets = juce::LinuxEventLoopInternal::getRegisteredFds();
    return sockets.empty() ? 0 : *std::max_element (sockets.begin(), sockets.end());
}

PluginRemoval::~PluginRemoval()    { closeEvent(); }

void PluginRemoval::remove (std::unique_ptr<juce::AudioPluginInstance> plugin)
{
    if (plugin == nullptr)
        return;

    plugins.push_back (std::move (plugin));
    deleteSoon();
}

/** Where no event can be had, the plug-ins stay until the next removal or the end. */
void PluginRemoval::deleteSoon()
{
    closeEvent();
    const auto ready = eventfd (1, EFD_CLOEXEC);

    if (ready < 0)
        return;

    event = fcntl (ready, F_DUPFD_CLOEXEC, getHighestSocket() + 1);
    close (ready);

    if (event >= 0)
        juce::LinuxEventLoop::registerFdCallback (event, [this] (int) { deleteIfLast(); });
}

void PluginRemoval::deleteIfLast()
{
    if (getHighestSocket() > event)
        return deleteSoon(); // a plug-in has opened another one meanwhile

    closeEvent();
    plugins.clear();
}

void PluginRemoval::closeEvent()
{
    if (event < 0)
        return;

    juce::LinuxEventLoop::unregisterFdCallback (event);
    close (std::exchange (event, -1));
}

#else

PluginRemoval::~PluginRemoval() = default;
void PluginRemoval::remove (std::unique_ptr<juce::AudioPluginInstance>) {}

#endif
