#pragma once

/** Draws a picture, or one frame of a film strip, into an area of any size.

    Artwork is mostly far larger than the control on screen. The framework looks at four pixels of it for each one
    that it draws, which makes fine lines crumble; this one averages them all, once for each frame and size.
*/
class PicturePainter
{
public:
    void draw (juce::Graphics&, const juce::Image&, juce::Rectangle<int> source, juce::Rectangle<int> area);
    void draw (juce::Graphics&, const juce::Image&, juce::Rectangle<int> area); // the whole picture

private:
    juce::Image reduced;
    juce::Rectangle<int> reducedSource;
};
