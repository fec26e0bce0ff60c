#pragma once

#include "dsp/filters/Glide.h"

namespace Vantrel::DSP
{

/** Takes the jump out of a computed gain when its settings change: it goes on from the last value
    and meets the newly computed one within 20 ms. */
class GainBridge
{
public:
    void prepare (double sampleRate) noexcept    { offset.prepare (sampleRate); finish(); }

    /** The next gain is computed from other settings. */
    void settingsChanged() noexcept    { pending = true; }

    /** The next gain holds as computed. */
    void finish() noexcept
    {
        offset.jumpTo ({ 0.0 });
        pending = false;
    }

    /** Where the next bridge starts when nothing was processed lately. */
    void jumpTo (float newLastGain) noexcept    { lastGain = newLastGain; }

    bool isActive() const noexcept    { return pending || offset.isMoving(); }

    float process (float computedGain) noexcept
    {
        if (pending)
        {
            offset.jumpTo ({ (double) lastGain - computedGain });
            offset.glideTo ({ 0.0 });
            pending = false;
        }

        if (offset.isMoving())
            computedGain += (float) offset.advance()[0];

        return lastGain = computedGain;
    }

    float getLastGain() const noexcept    { return lastGain; }

private:
    ASPiK::Glide<1> offset;
    float lastGain = 0.0f;
    bool pending = false;
};

} // namespace Vantrel::DSP
