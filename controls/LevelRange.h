#pragma once

/** The readings between which a meter moves. */
struct LevelRange
{
    /** 0 at the minimum and below, 1 at the maximum and above; a range without width is either one. */
    float getProportion (float level) const noexcept
    {
        if (level >= maximum)
            return 1.0f;

        return level > minimum ? (level - minimum) / (maximum - minimum) : 0.0f; // not a number counts as silence
    }

    float minimum = -60.0f, maximum = 0.0f;
};
