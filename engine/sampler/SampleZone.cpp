#include "engine/sampler/SampleZone.h"

#include "model/instrument/SampleParameters.h"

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

SampleRange SampleRange::read (const SampleValues& values) noexcept
{
    return { values.start, values.end, values.loopStart, values.loopEnd, juce::jlimit (0.0f, 1.0f, values.loopFade * 0.01f),
             values.loopMode == (int) LoopMode::forward, values.reversed };
}

SampleZone::SampleZone (SampleValues::Ptr sampleValues, SampleData::Ptr sampleData, const SampleRange& range)
    : values (std::move (sampleValues)), data (std::move (sampleData))
{
    const auto length = data->numFrames;

    // No valid end means the whole file
    auto playing = range.end > range.start ? juce::Range<int> (range.start, range.end) : juce::Range<int> (0, length);
    playing = playing.getIntersectionWith ({ 0, length });

    if (playing.isEmpty())
        playing = { 0, length };

    auto looped = range.loopEnd > 0 ? juce::Range<int> (range.loopStart, juce::jmax (range.loopStart, range.loopEnd)) : playing;

    if (range.reversed)
    {
        playing = { length - playing.getEnd(), length - playing.getStart() };
        looped = { length - looped.getEnd(), length - looped.getStart() };
    }

    looped = looped.getIntersectionWith (playing);
    start = playing.getStart();
    end = playing.getEnd();

    if (range.loops)
        loop = SampleLoop::create (*data, looped.getStart(), looped.getEnd(), range.loopFade);

    startsSoftly = isSoftEdge (*data, start, 1);
    endsSoftly = isSoftEdge (*data, end - 1, -1);
}

bool SampleZone::answers (int key, int velocity) const noexcept
{
    return key >= values->keyStart && key <= values->keyEnd && velocity >= values->velStart && velocity <= values->velEnd;
}
