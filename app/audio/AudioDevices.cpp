#include "app/audio/AudioDevices.h"

#include "services/FileUtil.h"
#include "services/TextDecoding.h"
#include "services/XmlText.h"

void AudioDevices::open()
{
    const auto settings = parseXml (loadText (FileUtil::getAudioSettingsFile()));
    manager.initialise (2, 2, settings.get(), true);
}

void AudioDevices::save()
{
    if (const auto settings = manager.createStateXml())
        saveXml (*settings, FileUtil::getAudioSettingsFile());
}

void AudioDevices::reopenLostDevice()
{
    auto* device = manager.getCurrentAudioDevice();

    if (device != nullptr && device->isOpen())
    {
        lostDevice.reset();
        return;
    }

    if (device != nullptr) // closed, though nobody asked for it
    {
        lostDevice = manager.getAudioDeviceSetup();
        manager.closeAudioDevice();
    }

    const auto now = juce::Time::getMillisecondCounter();

    if (lostDevice.has_value() && now - lastAttemptMs >= 1000)
    {
        lastAttemptMs = now;
        const auto setup = *lostDevice;
        manager.setAudioDeviceSetup (setup, false);
    }
}
