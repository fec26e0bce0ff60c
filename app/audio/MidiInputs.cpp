#include "app/audio/MidiInputs.h"

void MidiInputs::start (const juce::StringArray& silentNames)
{
    silent = silentNames;
    listChanges = juce::MidiDeviceListConnection::make ([this] { update(); });
    update();
}

void MidiInputs::update()
{
    const auto found = findAll();
    auto before = std::exchange (present, {});

    for (const auto& input : before)
    {
        if (found.contains (input.info))
            continue;

        // its connection doesn't come back with it, though the framework would still take it for open
        setOn (input.info.identifier, false);

        if (onGone != nullptr)
            onGone (input.info.identifier);
    }

    for (const auto& info : found)
    {
        const auto isNew = std::none_of (before.begin(), before.end(), [&info] (const auto& input) { return input.info == info; });

        if (isNew)
            setOn (info.identifier, false);

        if (isNew || silent.contains (info.name)) // the framework may have switched that on again
            setOn (info.identifier, ! silent.contains (info.name));

        present.push_back ({ info, isOn (info.identifier) });
    }
}

bool MidiInputs::noteChoice()
{
    auto hasChanged = false;

    for (auto& input : present)
    {
        const auto isOnNow = isOn (input.info.identifier);

        if (isOnNow == std::exchange (input.isOn, isOnNow)) // one that could not be opened is not unticked
            continue;

        hasChanged = true;

        if (isOnNow)
            silent.removeString (input.info.name);
        else
            silent.addIfNotAlreadyThere (input.info.name);
    }

    return hasChanged;
}
