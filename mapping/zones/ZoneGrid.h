#pragma once

/** Where keys and velocities lie on the zone map. A key's column is the part of it that no black key covers;
    velocity 127 is at the top. */
class ZoneGrid
{
public:
    /** The columns follow the keyboard's keys. */
    void layOut (const juce::KeyboardComponentBase&, int newHeight);

    bool isEmpty() const noexcept    { return edges.back() <= 0 || height <= 0; }

    juce::Range<int> getColumn (int key) const noexcept;
    juce::Rectangle<int> getBounds (juce::Range<int> keys, juce::Range<int> velocities) const noexcept;

    // Beside the map they give the nearest one
    int getKeyAt (int x) const noexcept;
    int getVelocityAt (int y) const noexcept;

    /** How many velocities a move by this many pixels downwards is worth. */
    int getVelocityChange (int distanceY) const noexcept;

private:
    std::array<int, 129> edges {};
    int height = 0;
};
