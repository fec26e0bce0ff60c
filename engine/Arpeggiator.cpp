#include "engine/Arpeggiator.h"

#include <numeric>

namespace
{
    void addEvent (juce::MidiBuffer& output, int type, int channel, int first, int second, int position) noexcept
    {
        const juce::uint8 data[] { (juce::uint8) (type | (channel - 1)), (juce::uint8) first, (juce::uint8) second };
        output.addEvent (data, 3, position);
    }

    constexpr int noteOn = 0x90, noteOff = 0x80, keyPressure = 0xa0, controller = 0xb0, sustainPedal = 64;
    constexpr float slowestSpeed = 0.05f, fastestSpeed = 20.0f;
}

void Arpeggiator::prepare (double newSampleRate, int newBlockSize)
{
    sampleRate = newSampleRate;
    blockSize = newBlockSize;
    samplesPerStep = 0.5 * sampleRate;
    settings.speed = 2.0f;
}

void Arpeggiator::reset() noexcept
{
    numHeld = numNotes = 0;
    isSounding = isRunning = pedalDown = false;
    sounding = {};
    random = juce::Random (1);
}

void Arpeggiator::setSettings (const Settings& newSettings) noexcept
{
    if (newSettings == settings)
        return;

    const auto newSamplesPerStep = sampleRate / juce::jlimit (slowestSpeed, fastestSpeed, newSettings.speed);

    if (newSettings.speed != settings.speed) // heard at once, not only when a slow step has ended
    {
        stepPosition *= newSamplesPerStep / samplesPerStep;
        noteEnd *= newSamplesPerStep / samplesPerStep;
    }

    samplesPerStep = newSamplesPerStep;
    settings = newSettings;
    updateSequence();
}

double Arpeggiator::getLongestNoteSeconds (const Settings& settings) noexcept
{
    const auto swing = 1.0 + 0.5 * settings.swing;
    return settings.enabled ? settings.gate * swing / juce::jlimit (slowestSpeed, fastestSpeed, settings.speed) : 0.0;
}

void Arpeggiator::process (const juce::MidiBuffer& input, juce::MidiBuffer& output, int numSamples) noexcept
{
    if (settings.enabled != wasEnabled)
    {
        wasEnabled = settings.enabled;
        endNote (output, 0);

        if (settings.enabled)
            for (int i = 0; i < numHeld; ++i) // they sound as played, and shall now go through the sequence
                addEvent (output, noteOff, held[(size_t) i].channel, held[(size_t) i].key, 0, 0);

        if (settings.enabled || pedalDown) // while it runs, pedal movements don't reach the generators: one left down would hold every note
            addEvent (output, controller, 1, sustainPedal, settings.enabled ? 0 : 127, 0);

        for (int i = 0; i < numHeld && ! settings.enabled; ++i) // they shall sound as played
        {
            const auto& key = held[(size_t) i];
            addEvent (output, noteOn, key.channel, key.key, key.velocity, 0);

            if (! key.down)
                addEvent (output, noteOff, key.channel, key.key, 0, 0); // the pedal holds it
        }

        isRunning = false;
        startIfKeysAreHeld (0);
    }

    for (const auto event : input)
    {
        runTo (event.samplePosition, output);
        takeEvent (event, output);
    }

    runTo (numSamples, output);
    stepPosition -= numSamples;
    noteEnd -= numSamples;
}

void Arpeggiator::listen (const juce::MidiBuffer& input) noexcept
{
    for (const auto event : input)
        followKeys (event);
}

void Arpeggiator::takeKeysFrom (const Arpeggiator& other, int lowestKey, int highestKey) noexcept
{
    const auto end = std::copy_if (other.held.begin(), other.held.begin() + other.numHeld, held.begin(),
                                   [=] (const Key& k) { return lowestKey <= k.key && k.key <= highestKey; });
    numHeld = (int) (end - held.begin());
    pedalDown = other.pedalDown;
    wasEnabled = false;
    updateSequence();
}

void Arpeggiator::playOut (const juce::MidiBuffer& input, juce::MidiBuffer& output) noexcept
{
    if (std::exchange (wasEnabled, false))
    {
        endNote (output, 0);

        for (int i = 0; i < numHeld; ++i)
            addEvent (output, noteOn, held[(size_t) i].channel, held[(size_t) i].key, held[(size_t) i].velocity, 0);
    }

    for (const auto event : input)
    {
        if (isPress (event))
            continue;

        const auto before = held;
        const auto numBefore = numHeld;
        followKeys (event);

        for (int i = 0; i < numBefore && numHeld < numBefore; ++i)
            if (const auto& key = before[(size_t) i]; findHeld (key.key, key.channel) == nullptr)
                addEvent (output, noteOff, key.channel, key.key, 0, event.samplePosition);
    }
}

bool Arpeggiator::isPress (const juce::MidiMessageMetadata& event) noexcept
{
    return event.numBytes == 3 && (event.data[0] & 0xf0) == noteOn && event.data[2] > 0;
}

Arpeggiator::Key* Arpeggiator::findHeld (int key, int channel) noexcept
{
    const auto end = held.begin() + numHeld;
    const auto found = std::find_if (held.begin(), end, [=] (const Key& k) { return k.key == key && k.channel == channel; });
    return found != end ? &*found : nullptr;
}

void Arpeggiator::takeEvent (const juce::MidiMessageMetadata& event, juce::MidiBuffer& output) noexcept
{
    if (event.numBytes > 3)
        return; // would need memory, and no generator reads it

    if ((event.data[0] & 0xf0) == keyPressure)
        return; // generators would take a keyboard's own for the key as played

    if (followKeys (event) || ! settings.enabled)
        output.addEvent (event.data, event.numBytes, event.samplePosition);

    startIfKeysAreHeld (event.samplePosition);
}

/** Returns whether the generators need the event even while the arpeggiator runs. */
bool Arpeggiator::followKeys (const juce::MidiMessageMetadata& event) noexcept
{
    const auto type = event.data[0] & 0xf0;
    const auto channel = (juce::uint8) ((event.data[0] & 0x0f) + 1);
    auto passesThrough = false;

    if (isPress (event))
    {
        press ({ event.data[1], event.data[1], event.data[2], channel, true });
    }
    else if (event.numBytes == 3 && (type == noteOn || type == noteOff))
    {
        if (auto* key = findHeld (event.data[1], channel))
            key->down = false;
        else
            passesThrough = true; // sounds since before the arpeggiator saw it

        if (! pedalDown)
            removeKeysIf ([] (const Key& k) { return ! k.down; });
    }
    else if (event.numBytes == 3 && type == controller && event.data[1] == sustainPedal)
    {
        pedalDown = event.data[2] >= 64;

        if (! pedalDown)
            removeKeysIf ([] (const Key& k) { return ! k.down; });
    }
    else
    {
        passesThrough = true;

        if (event.numBytes == 3 && type == controller && (event.data[1] == 120 || event.data[1] == 121 || event.data[1] == 123))
        {
            pedalDown = false;

            if (event.data[1] == 121)
                removeKeysIf ([] (const Key& k) { return ! k.down; });
            else
                removeKeysIf ([] (const Key&) { return true; });
        }
    }

    return passesThrough;
}

void Arpeggiator::startIfKeysAreHeld (int position) noexcept
{
    if (! settings.enabled || isRunning || numNotes == 0)
        return;

    isRunning = true;
    stepPosition = position; // further keys at this very sample still join the first step
    stepsPlayed = positionInPass = numPasses = 0;
    arrangePass();
}

void Arpeggiator::press (const Key& pressed) noexcept
{
    if (auto* known = findHeld (pressed.key, pressed.channel))
        *known = pressed;
    else if (numHeld < (int) held.size())
        held[(size_t) numHeld++] = pressed;

    updateSequence();
}

void Arpeggiator::removeKeysIf (bool (*condition) (const Key&)) noexcept
{
    const auto end = std::remove_if (held.begin(), held.begin() + numHeld, condition);
    const auto numLeft = (int) (end - held.begin());

    if (numLeft == numHeld)
        return;

    numHeld = numLeft;
    updateSequence();
    isRunning = isRunning && numHeld > 0;
}

void Arpeggiator::updateSequence() noexcept
{
    auto sorted = held;
    std::sort (sorted.begin(), sorted.begin() + numHeld, [] (const Key& a, const Key& b) { return a.key < b.key; });
    const auto end = std::unique (sorted.begin(), sorted.begin() + numHeld, [] (const Key& a, const Key& b) { return a.key == b.key; });

    numNotes = 0;

    for (int octave = 0; octave < settings.octaves; ++octave)
    {
        for (auto key = sorted.begin(); key != end; ++key)
        {
            auto note = *key;
            note.key = (juce::uint8) juce::jmin (255, note.key + 12 * octave);

            if (note.key < 128)
                sequence[(size_t) numNotes++] = note;
        }
    }

    if (settings.mode == Mode::down || settings.mode == Mode::downUp)
        std::reverse (sequence.begin(), sequence.begin() + numNotes);

    if (settings.mode == Mode::upDown || settings.mode == Mode::downUp)
        for (int i = numNotes - 2; i > 0; --i)
            sequence[(size_t) numNotes++] = sequence[(size_t) i];

    arrangePass();
}

void Arpeggiator::arrangePass() noexcept
{
    const auto begin = order.begin(), end = order.begin() + numNotes;
    std::iota (begin, end, (juce::uint16) 0);

    if (settings.pattern == Pattern::reverse || (settings.pattern == Pattern::alternate && numPasses % 2 == 1))
        std::reverse (begin, end);

    if (settings.pattern == Pattern::random)
        for (int i = numNotes; --i > 0;)
            std::swap (order[(size_t) i], order[(size_t) random.nextInt (i + 1)]);
}

void Arpeggiator::runTo (int position, juce::MidiBuffer& output) noexcept
{
    for (;;)
    {
        const auto step = isRunning ? juce::jmax (0, (int) std::ceil (stepPosition + getSwingDelay (stepsPlayed))) : position;
        const auto end = isSounding ? juce::jmax (0, (int) std::ceil (noteEnd)) : position;

        if (juce::jmin (step, end) >= position)
            return;

        if (end <= step)
            endNote (output, end);
        else
            playStep (output, step);
    }
}

void Arpeggiator::playStep (juce::MidiBuffer& output, int position) noexcept
{
    endNote (output, position);
    sounding = chooseNote();
    isSounding = true;

    if (sounding.key != sounding.playedKey)
        addEvent (output, keyPressure, sounding.channel, sounding.key, sounding.playedKey, position);

    addEvent (output, noteOn, sounding.channel, sounding.key, sounding.velocity, position);

    const auto start = stepPosition + getSwingDelay (stepsPlayed);
    stepPosition += samplesPerStep;
    ++stepsPlayed;
    noteEnd = start + settings.gate * (stepPosition + getSwingDelay (stepsPlayed) - start);
}

void Arpeggiator::endNote (juce::MidiBuffer& output, int position) noexcept
{
    if (isSounding)
        addEvent (output, noteOff, sounding.channel, sounding.key, 0, position);

    isSounding = false;
}

Arpeggiator::Key Arpeggiator::chooseNote() noexcept
{
    if (settings.mode == Mode::random)
    {
        const auto end = sequence.begin() + numNotes;
        const auto last = std::find_if (sequence.begin(), end, [this] (const Key& k) { return k.key == sounding.key; });

        if (last == end || numNotes == 1)
            return sequence[(size_t) random.nextInt (numNotes)];

        const auto other = random.nextInt (numNotes - 1);
        return sequence[(size_t) (other < last - sequence.begin() ? other : other + 1)];
    }

    if (positionInPass >= numNotes || (stepsPlayed > 0 && stepsPlayed % settings.steps == 0))
    {
        positionInPass = 0;
        ++numPasses;
        arrangePass();
    }

    return sequence[order[(size_t) positionInPass++]];
}

double Arpeggiator::getSwingDelay (int step) const noexcept
{
    return step % 2 == 1 ? 0.5 * settings.swing * samplesPerStep : 0.0;
}
