#pragma once

namespace voices
{
    /** The pitch of a note on its way from one key to another, in a straight line of semitones. */
    class Glide
    {
    public:
        /** With no time, or from the very key, the pitch is there at once. */
        void start (float fromKey, float toKey, float seconds, double sampleRate) noexcept
        {
            key = fromKey;
            moveTo (toKey, seconds, sampleRate);
        }

        /** Goes on from the present pitch. */
        void moveTo (float newKey, float seconds, double sampleRate) noexcept
        {
            target = newKey;
            samplesLeft = (int) (seconds * sampleRate);

            if (samplesLeft <= 0)
                key = target;
        }

        /** Returns the pitch after that many samples. */
        float advance (int numSamples) noexcept
        {
            if (samplesLeft <= numSamples)
            {
                samplesLeft = 0;
                return key = target;
            }

            key += (target - key) * (float) numSamples / (float) samplesLeft;
            samplesLeft -= numSamples;
            return key;
        }

    private:
        float key = 60.0f, target = 60.0f;
        int samplesLeft = 0;
    };
}
