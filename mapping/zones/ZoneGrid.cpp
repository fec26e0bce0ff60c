#include "mapping/zones/ZoneGrid.h"

static int limitToMidi (int value) noexcept    { return juce::jlimit (0, 127, value); }

void ZoneGrid::layOut (const juce::KeyboardComponentBase& keyboard, int newHeight)
{
    for (int key = 0; key < 128; ++key)
    {
        const auto followsBlackKey = key > 0 && juce::MidiMessage::isMidiNoteBlack (key - 1);
        const auto start = followsBlackKey ? keyboard.getKeyStartPosition (key - 1) + keyboard.getBlackNoteWidth()
                                           : keyboard.getKeyStartPosition (key);
        edges[(size_t) key] = juce::roundToInt (start);
    }

    edges.back() = juce::roundToInt (keyboard.getTotalKeyboardWidth());
    height = newHeight;
}

juce::Range<int> ZoneGrid::getColumn (int key) const noexcept
{
    const auto index = (size_t) limitToMidi (key);
    return { edges[index], edges[index + 1] };
}

juce::Rectangle<int> ZoneGrid::getBounds (juce::Range<int> keys, juce::Range<int> velocities) const noexcept
{
    constexpr int lowestZone = 4; // a single velocity must still be seen and hit

    const auto toY = [this] (int velocity) { return juce::roundToInt (height * (127 - limitToMidi (velocity)) / 127.0); };
    const auto left = getColumn (keys.getStart()).getStart();
    const auto top = juce::jmin (toY (velocities.getEnd()), height - lowestZone);

    return { left, top, getColumn (keys.getEnd()).getEnd() - left, juce::jmax (lowestZone, toY (velocities.getStart()) - top) };
}

int ZoneGrid::getKeyAt (int x) const noexcept
{
    return limitToMidi ((int) std::distance (edges.begin(), std::upper_bound (edges.begin(), edges.end(), x)) - 1);
}

int ZoneGrid::getVelocityAt (int y) const noexcept
{
    return height > 0 ? limitToMidi (127 - y * 127 / height) : 127;
}

int ZoneGrid::getVelocityChange (int distanceY) const noexcept
{
    return height > 0 ? -distanceY * 127 / height : 0;
}
