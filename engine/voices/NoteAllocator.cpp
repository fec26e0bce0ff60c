#include "engine/voices/NoteAllocator.h"

namespace voices
{
    namespace
    {
        constexpr int maximumSounding = 48; // of all lines together; the other slots are for fading notes
    }

    NoteAllocator::NoteAllocator (NotePlayer& notePlayer) : player (notePlayer)
    {
        lastKeysStarted.fill (-1);
    }

    void NoteAllocator::handle (const juce::MidiMessageMetadata& event, const VoiceSettings& settings, int line) noexcept
    {
        if (event.numBytes != 3)
            return;

        const auto channel = (event.data[0] & 0x0f) + 1;
        const int first = event.data[1], second = event.data[2];
        const auto playedKey = pressedKey == first ? pressure : first;
        pressedKey = -1;

        switch (event.data[0] & 0xf0)
        {
            case 0x90:
                if (second > 0)
                    return noteOn (settings, line, channel, first, playedKey, (float) second / 127.0f);

                return noteOff (settings, line, channel, first);

            case 0x80:
                return noteOff (settings, line, channel, first);

            case 0xa0:
                pressedKey = first;
                pressure = second;
                return;

            case 0xb0:
                if (line != 0)      return; // line 0 brings the same, and pedals act there only
                if (first == 64)    return setPedal (settings, second >= 64);
                if (first == 120)   return silence();
                if (first == 121)   return setPedal (settings, false);
                if (first != 123)   return;

                pedalDown = false; // also for the arpeggiator, which then no longer tells when it goes up
                return releaseAll();

            default:
                return;
        }
    }

    void NoteAllocator::noteOn (const VoiceSettings& settings, int line, int channel, int key, int playedKey, float velocity) noexcept
    {
        const auto overlaps = findLastKey (line) != nullptr;
        const auto end = std::remove_if (keys.begin(), keys.begin() + numKeys,
                                         [&] (const Key& k) { return k.isSame (line, channel, key); });
        numKeys = (int) (end - keys.begin());

        if (numKeys == (int) keys.size())
        {
            const auto oldest = keys[0];
            std::move (keys.begin() + 1, keys.end(), keys.begin());
            --numKeys;
            keyEnded (settings, oldest);
        }

        const Key pressed { line, channel, key, playedKey, velocity, true };
        keys[(size_t) numKeys++] = pressed;

        if (settings.mode != VoiceSettings::Mode::poly)
            return playAlone (settings, pressed, overlaps);

        for (int slot = 0; slot < numSlots; ++slot)
            if (slots[(size_t) slot].held
                && pressed.isSame (slots[(size_t) slot].note.line, slots[(size_t) slot].note.channel,
                                   slots[(size_t) slot].note.key))
                releaseSlot (slot);

        startNote (settings, pressed, true);
    }

    void NoteAllocator::noteOff (const VoiceSettings& settings, int line, int channel, int key) noexcept
    {
        const auto end = keys.begin() + numKeys;
        const auto released = std::find_if (keys.begin(), end, [&] (const Key& k) { return k.isSame (line, channel, key); });

        if (released == end)
            return;

        if (pedalDown && line == 0)
        {
            released->down = false;
            return;
        }

        const auto ended = *released;
        std::move (released + 1, end, released);
        --numKeys;
        keyEnded (settings, ended);
    }

    void NoteAllocator::setPedal (const VoiceSettings& settings, bool isDown) noexcept
    {
        if (isDown == pedalDown)
            return;

        pedalDown = isDown;

        if (isDown)
            return;

        const auto held = keys;
        const auto numHeld = numKeys;
        numKeys = 0;

        for (int i = 0; i < numHeld; ++i)
            if (held[(size_t) i].down)
                keys[(size_t) numKeys++] = held[(size_t) i];

        for (int i = 0; i < numHeld; ++i)
            if (! held[(size_t) i].down)
                keyEnded (settings, held[(size_t) i]);
    }

    void NoteAllocator::releaseAll (int line) noexcept
    {
        const auto isMeant = [line] (int other) { return line < 0 || other == line; };
        const auto end = std::remove_if (keys.begin(), keys.begin() + numKeys, [&] (const Key& key) { return isMeant (key.line); });
        numKeys = (int) (end - keys.begin());

        for (int slot = 0; slot < numSlots; ++slot)
            if (isMeant (slots[(size_t) slot].note.line))
                releaseSlot (slot);
    }

    void NoteAllocator::releaseLayer (const LayerValues* layer) noexcept
    {
        for (int slot = 0; slot < numSlots; ++slot)
            if (slots[(size_t) slot].held && slots[(size_t) slot].note.line == 0)
                player.releaseLayer (slot, layer);
    }

    void NoteAllocator::silence() noexcept
    {
        numKeys = 0;
        pedalDown = false;
        lastKeysStarted.fill (-1);

        for (int slot = 0; slot < numSlots; ++slot)
            if (isSounding (slot))
                fadeSlot (slot);
    }

    void NoteAllocator::startNote (const VoiceSettings& settings, const Key& key, bool mayGlide) noexcept
    {
        makeRoom (key.line, settings.mode == VoiceSettings::Mode::poly ? settings.numVoices : 1);

        for (int i = 0; i < numSlots; ++i)
        {
            if (player.getNoteLevel (i) >= 0.0f)
                continue;

            auto& slot = slots[(size_t) i];
            auto& lastKeyStarted = lastKeysStarted[(size_t) key.line];
            const auto glides = mayGlide && lastKeyStarted >= 0;
            slot.note = { key.key, key.channel, key.playedKey, key.velocity, key.line,
                          (float) (glides ? lastKeyStarted : key.key), glides ? settings.glideSeconds : 0.0f };
            slot.order = ++numStarted;
            slot.held = true;
            slot.fading = false;
            lastKeyStarted = key.key;
            player.startNote (i, slot.note);
            return;
        }
    }

    void NoteAllocator::playAlone (const VoiceSettings& settings, const Key& key, bool overlaps) noexcept
    {
        const auto isLegato = settings.mode == VoiceSettings::Mode::legato;
        const auto solo = findSoloSlot (key.line);

        for (int i = 0; i < numSlots; ++i) // notes from when the preset was still polyphonic
            if (i != solo && slots[(size_t) i].note.line == key.line)
                releaseSlot (i);

        if (solo < 0 || ! player.isUpToDate (solo)) // an outdated one fades out
            return startNote (settings, key, ! isLegato);

        auto& slot = slots[(size_t) solo];
        const auto glides = overlaps || ! isLegato;
        const auto runsOn = isLegato && overlaps && slot.held; // a released one would fade away under the new key
        slot.note = { key.key, key.channel, key.playedKey, key.velocity, key.line,
                      (float) (glides ? slot.note.key : key.key), glides ? settings.glideSeconds : 0.0f };
        slot.held = true;
        lastKeysStarted[(size_t) key.line] = key.key;
        player.moveNote (solo, slot.note, ! runsOn);
    }

    void NoteAllocator::keyEnded (const VoiceSettings& settings, const Key& key) noexcept
    {
        const auto* next = settings.mode == VoiceSettings::Mode::poly ? nullptr : findLastKey (key.line);
        const auto solo = findSoloSlot (key.line); // none when the key had no sound, or one that has ended

        for (int i = 0; i < numSlots; ++i)
        {
            const auto& slot = slots[(size_t) i];

            if (! slot.held || ! key.isSame (slot.note.line, slot.note.channel, slot.note.key))
                continue;

            if (next != nullptr && (solo < 0 || i == solo))
                return playAlone (settings, *next, true); // releases the others

            releaseSlot (i);
        }
    }

    void NoteAllocator::makeRoom (int line, int numVoices) noexcept
    {
        for (;;)
        {
            int ofLine = 0, all = 0, quietest = -1, oldest = -1;

            for (int i = 0; i < numSlots; ++i)
            {
                if (slots[(size_t) i].fading || ! isSounding (i))
                    continue;

                ++all;

                if (slots[(size_t) i].note.line != line)
                    continue;

                ++ofLine;

                if (! slots[(size_t) i].held && (quietest < 0 || player.getNoteLevel (i) < player.getNoteLevel (quietest)))
                    quietest = i;

                if (oldest < 0 || slots[(size_t) i].order < slots[(size_t) oldest].order)
                    oldest = i;
            }

            if (oldest < 0 || (ofLine < numVoices && all < maximumSounding))
                return;

            fadeSlot (quietest >= 0 ? quietest : oldest);
        }
    }

    void NoteAllocator::releaseSlot (int slot) noexcept
    {
        if (! slots[(size_t) slot].held)
            return;

        slots[(size_t) slot].held = false;

        if (isSounding (slot))
            player.releaseNote (slot);
    }

    void NoteAllocator::fadeSlot (int slot) noexcept
    {
        slots[(size_t) slot].held = false;
        slots[(size_t) slot].fading = true;
        player.fadeNote (slot);
    }

    bool NoteAllocator::isSounding (int slot) const noexcept
    {
        return player.getNoteLevel (slot) >= 0.0f;
    }

    int NoteAllocator::findSoloSlot (int line) const noexcept
    {
        int newest = -1;

        for (int i = 0; i < numSlots; ++i)
            if (slots[(size_t) i].note.line == line && ! slots[(size_t) i].fading && isSounding (i)
                 && (newest < 0 || slots[(size_t) i].order > slots[(size_t) newest].order))
                newest = i;

        return newest;
    }

    const NoteAllocator::Key* NoteAllocator::findLastKey (int line) const noexcept
    {
        for (int i = numKeys; --i >= 0;)
            if (keys[(size_t) i].line == line)
                return &keys[(size_t) i];

        return nullptr;
    }
}
