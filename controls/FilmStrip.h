#pragma once

/** How a picture divides into square frames, downwards or to the right. One that doesn't is one frame of its shorter side. */
struct FilmStrip
{
    explicit FilmStrip (juce::Rectangle<int> picture) noexcept
        : frameSize (juce::jmin (picture.getWidth(), picture.getHeight()))
    {
        const auto length = juce::jmax (picture.getWidth(), picture.getHeight());
        numFrames = frameSize > 0 && length % frameSize == 0 ? length / frameSize : 1;
        isHorizontal = numFrames > 1 && picture.getWidth() > picture.getHeight();
    }

    juce::Rectangle<int> getFrame (int index) const noexcept
    {
        return { isHorizontal ? index * frameSize : 0, isHorizontal ? 0 : index * frameSize, frameSize, frameSize };
    }

    int frameSize, numFrames;
    bool isHorizontal;
};
