#include "engine/sampler/SampleZone.h"

#include "model/SampleParameters.h"

namespace
{
    /** True when the step from silence to this frame is no larger than the sound's own next ones. */
    bool isSoftEdge (const SampleData& data, int frame, int inwards)
    {
        for (int channel = 0; channel < data.numChannels; ++channel)
        {
            const auto edge = data.getFrame (frame)[channel];
            const auto nextStep = data.getFrame (frame + inwards)[channel] - edge;

            if (std::abs (edge) > juce::jmax (0.001f, 1.2f * std::abs (nextStep)))
                return false;
        }

        return true;
    }
}

SampleZone::SampleZone (SampleValues::Ptr sampleValues, SampleData::Ptr sampleData)
    : values (std::move (sampleValues)), data (std::move (sampleData))
{
    const auto length = data->numFrames;

    // A range in the file; no range at all means everything
    const auto readRange = [length] (int first, int last) -> juce::Range<int>
    {
        first = juce::jlimit (0, length, first);
        return last > first ? juce::Range<int> (first, juce::jmin (last, length)) : juce::Range<int> (0, length);
    };

    auto playback = readRange (values->start, values->end);
    const auto hasLoopRange = values->loopEnd > 0;
    auto looped = hasLoopRange ? juce::Range<int> (values->loopStart, juce::jmax (values->loopStart.load(), values->loopEnd.load())) : playback;

    if (values->reversed)
    {
        playback = { length - playback.getEnd(), length - playback.getStart() };
        looped = { length - looped.getEnd(), length - looped.getStart() };
    }

    start = playback.getStart();
    end = playback.getEnd();
    looped = looped.getIntersectionWith (playback);

    if (values->loopMode == (int) LoopMode::forward)
        loop = SampleLoop::create (*data, looped.getStart(), looped.getEnd(), values->loopFade * 0.01f);

    startsSoftly = isSoftEdge (*data, start, 1);
    endsSoftly = isSoftEdge (*data, end - 1, -1);
}

bool SampleZone::answers (int key, int velocity) const noexcept
{
    return key >= values->keyStart && key <= values->keyEnd && velocity >= values->velStart && velocity <= values->velEnd;
}
