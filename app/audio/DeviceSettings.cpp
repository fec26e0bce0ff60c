#include "app/audio/DeviceSettings.h"

#include "services/FileUtil.h"
#include "services/TextDecoding.h"
#include "services/XmlText.h"

static constexpr auto silentInput = "SILENTINPUT", inputName = "name";

DeviceSettings::DeviceSettings()
{
    if (const auto saved = parseXml (loadText (FileUtil::getAudioSettingsFile())); saved != nullptr && saved->hasTagName (xml.getTagName()))
        xml = *saved;
    else
        xml.setAttribute (deviceName, "");
}

std::unique_ptr<juce::XmlElement> DeviceSettings::getAudioDevice() const
{
    // An empty name only says that none was there. Who wants silence has no name in the file.
    if (! isSilenceChosen() && xml.getStringAttribute (deviceName).isEmpty())
        return nullptr;

    auto device = std::make_unique<juce::XmlElement> (xml);
    device->deleteAllChildElements();
    device->removeAttribute ("audioInputDeviceName");
    device->removeAttribute ("audioDeviceInChans");
    return device;
}

void DeviceSettings::setAudioDevice (const juce::XmlElement& device)
{
    const auto silentInputs = getSilentInputs();
    xml = device;

    if (xml.getStringAttribute (deviceName).isEmpty())
        xml.removeAttribute (deviceName);

    setSilentInputs (silentInputs);
}

juce::StringArray DeviceSettings::getSilentInputs() const
{
    juce::StringArray names;

    for (const auto* input : xml.getChildWithTagNameIterator (silentInput))
        names.add (input->getStringAttribute (inputName));

    return names;
}

void DeviceSettings::setSilentInputs (const juce::StringArray& names)
{
    xml.deleteAllChildElements();

    for (const auto& name : names)
        xml.createNewChildElement (silentInput)->setAttribute (inputName, name);
}

void DeviceSettings::save() const    { saveXml (xml, FileUtil::getAudioSettingsFile()); }
