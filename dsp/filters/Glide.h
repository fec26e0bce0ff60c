#pragma once

#include <juce_core/juce_core.h>

#include <array>

namespace ASPiK
{

/** A few numbers that move to their new values together, in a straight line over 20 ms (or a multiple). */
template <size_t size>
class Glide
{
public:
    using Values = std::array<double, size>;

    void prepare (double sampleRate) noexcept
    {
        length = juce::jmax (1, juce::roundToInt (0.02 * sampleRate));
        finish();
    }

    void jumpTo (const Values& newValues) noexcept
    {
        target = newValues;
        finish();
    }

    void finish() noexcept
    {
        current = target;
        remaining = 0;
    }

    void glideTo (const Values& newValues, double stretch = 1.0) noexcept
    {
        if (target == newValues)
            return;

        target = newValues;
        remaining = (int) (length * stretch);

        for (size_t i = 0; i < size; ++i)
            step[i] = (target[i] - current[i]) / remaining;
    }

    /** Moves on by one sample. */
    const Values& advance() noexcept
    {
        if (remaining > 0)
        {
            if (--remaining == 0)
                current = target;
            else
                for (size_t i = 0; i < size; ++i)
                    current[i] += step[i];
        }

        return current;
    }

    bool isMoving() const noexcept              { return remaining > 0; }
    const Values& getCurrent() const noexcept    { return current; }
    const Values& getTarget() const noexcept     { return target; }

private:
    Values current {}, target {}, step {};
    int length = 882, remaining = 0;
};

} // namespace ASPiK
