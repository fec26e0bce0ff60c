#pragma once

/** Pictures to build controls from, and pictures of the controls built. */
namespace TestPictures
{
    /** One flat colour a frame, from top to bottom. */
    juce::Image createColourStrip (int width, int frameHeight, const std::vector<juce::Colour>& colours);

    /** A transparent picture with one filled box. */
    juce::Image createBox (int width, int height, juce::Rectangle<int> box, juce::Colour);

    /** Writes a PNG file of one colour, with its folders. */
    juce::File writePicture (const juce::File&, int width, int height, juce::Colour = juce::Colours::magenta);

    juce::Image takeSnapshot (juce::Component&, float scale = 1.0f);

    /** Of two pictures of one size: those that are clearly lighter or darker, from 0 to 1. */
    double getShareOfDifferentPixels (const juce::Image&, const juce::Image&);

    juce::MouseEvent createMouseEvent (juce::Component&, juce::Point<float> pressedAt, juce::Point<float> now);

    /** Says so in the log when not. */
    bool canOpenWindows();
}

/** Notes what a component asks to have repainted; it needs no window. */
class RepaintCounter
{
public:
    explicit RepaintCounter (juce::Component&);
    ~RepaintCounter();

    int count = 0;
    juce::Rectangle<int> lastArea;

private:
    struct Listener;
    juce::Component& component;
};
