#pragma once

#include "mapping/waveform/WaveformOverview.h"

enum class LoopEnd { start, end };

/** Shows a sound with its loop. The mouse drags the loop's markers; the wheel scrolls, and with Shift it zooms. */
class WaveformViewport final : public juce::Component
{
public:
    static inline const juce::Colour waveformColour { 100, 200, 255 }, backgroundColour = juce::Colour (30, 30, 40).darker (0.2f);

    WaveformViewport();

    /** No frames for none. */
    void showSound (const juce::File&, int newNumFrames, double newSampleRate);
    void showLoop (juce::Range<int> frames);

    /** 0.1 to 10. */
    void setZoomLevel (float);
    float getZoomLevel() const noexcept    { return zoomLevel; }

    int frameToPixel (double frame) const noexcept;
    bool isOverviewComplete() const    { return overview.isComplete(); }

    std::function<void()> onMarkerGrabbed;
    std::function<void (LoopEnd, int frame)> onMarkerMoved;
    std::function<void (LoopEnd, bool shouldSnap)> onMarkerReleased;

    void paint (juce::Graphics&) override;
    void resized() override    { setViewOffset (viewOffset); }
    void mouseMove (const juce::MouseEvent&) override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;
    void mouseWheelMove (const juce::MouseEvent&, const juce::MouseWheelDetails&) override;

private:
    double getZoomedWidth() const noexcept    { return juce::jmax (1.0, getWidth() * (double) zoomLevel); }
    double pixelToShare (int x) const noexcept    { return (x + viewOffset) / getZoomedWidth(); }
    std::optional<LoopEnd> findMarkerAt (int x) const noexcept;
    void setViewOffset (int);
    void drawLoopPoints (juce::Graphics&) const;
    void drawLoopMarker (juce::Graphics&, int x, LoopEnd) const;
    void drawGrid (juce::Graphics&) const;

    WaveformOverview overview;
    int numFrames = 0;
    double sampleRate = 44100.0;
    juce::Range<int> loop;

    float zoomLevel = 1.0f;
    int viewOffset = 0; // pixels
    std::optional<LoopEnd> draggedMarker;
    std::optional<int> offsetAtPress; // while the middle button drags the view
};
