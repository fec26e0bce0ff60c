#pragma once

namespace voices
{
    /** A value on a straight line through a control step. It is computed from the step's start, not summed up, so that
        it doesn't matter where blocks cut the step. */
    struct Ramp
    {
        float start = 0.0f, perSample = 0.0f;
        int origin = 0;

        float at (int sampleInStep) const noexcept    { return start + perSample * (float) (sampleInStep - origin); }

        /** The line from here to a level at the end of the step. */
        void set (float from, float to, int sampleInStep, int samplesInStep) noexcept
        {
            start = from;
            perSample = (to - from) / (float) (samplesInStep - sampleInStep);
            origin = sampleInStep;
        }
    };
}
