#pragma once

/** Takes the sound into and out of the host's bypass within a few milliseconds, without a click.

    Going in, the effects' output fades out. Coming out, their input fades in, so that echoes don't begin with a step either.
*/
class BypassFade
{
public:
    BypassFade()    { prepare (44100.0); } // a block may come before the host has prepared

    /** Allocates. The next block is bypassed, or not, at once. */
    void prepare (double sampleRate);

    /** Audio thread. Calls runEffects (juce::AudioBuffer<float>&) for as much of the block as they are heard in. */
    template <typename Effects>
    void process (juce::AudioBuffer<float>& buffer, bool shouldBypass, Effects&& runEffects) noexcept
    {
        if (const auto numHeard = fadeInput (buffer, shouldBypass); numHeard > 0)
        {
            juce::AudioBuffer<float> heard (buffer.getArrayOfWritePointers(), buffer.getNumChannels(), numHeard);
            runEffects (heard);
            fadeOutput (heard, shouldBypass);
        }
    }

    /** False once the effects have faded out. */
    bool isHeard() const noexcept    { return output > 0; }

private:
    int fadeInput (juce::AudioBuffer<float>&, bool shouldBypass) noexcept;
    void fadeOutput (juce::AudioBuffer<float>&, bool shouldBypass) noexcept;

    juce::AudioBuffer<float> dry; // of the samples in which a fade runs
    int length = 1, numFading = 0;
    int input = 1, output = 1;    // the effects' levels, in samples of the fade
    bool isFresh = true;
};
