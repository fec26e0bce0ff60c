#include "mapping/waveform/WaveformViewport.h"

WaveformViewport::WaveformViewport()
{
    overview.onChange = [this] { repaint(); };
    setOpaque (true);
}

void WaveformViewport::showSound (const juce::File& file, int newNumFrames, double newSampleRate)
{
    numFrames = newNumFrames;
    sampleRate = newSampleRate;
    overview.load (file);
    repaint();
}

void WaveformViewport::showLoop (juce::Range<int> frames)
{
    loop = frames;
    repaint();
}

void WaveformViewport::setZoomLevel (float newLevel)
{
    zoomLevel = juce::jlimit (0.1f, 10.0f, newLevel);
    setViewOffset (viewOffset);
}

void WaveformViewport::setViewOffset (int offset)
{
    viewOffset = juce::jlimit (0, juce::jmax (0, (int) getZoomedWidth() - getWidth()), offset);
    repaint();
}

int WaveformViewport::frameToPixel (double frame) const noexcept
{
    return numFrames > 0 ? (int) (getZoomedWidth() * frame / numFrames) - viewOffset : 0;
}

std::optional<LoopEnd> WaveformViewport::findMarkerAt (int x) const noexcept
{
    constexpr int reach = 12;
    const auto isNear = [&] (int frame) { return numFrames > 0 && std::abs (x - frameToPixel (frame)) <= reach; };

    if (isNear (loop.getStart()))
        return LoopEnd::start;

    return isNear (loop.getEnd()) ? std::optional (LoopEnd::end) : std::nullopt;
}

//==============================================================================
void WaveformViewport::paint (juce::Graphics& g)
{
    const auto soundWidth = juce::jmin (getWidth(), (int) getZoomedWidth());

    g.fillAll (backgroundColour);
    g.setColour (waveformColour);
    overview.draw (g, getLocalBounds().withWidth (soundWidth), { pixelToShare (0), pixelToShare (soundWidth) });

    if (numFrames > 0)
        drawLoopPoints (g);

    drawGrid (g);
}

void WaveformViewport::drawLoopPoints (juce::Graphics& g) const
{
    const auto start = frameToPixel (loop.getStart()), end = frameToPixel (loop.getEnd());

    g.setColour (juce::Colour (0, 200, 100).withAlpha (0.15f));
    g.fillRect (start, 0, end - start, getHeight());
    drawLoopMarker (g, start, LoopEnd::start);
    drawLoopMarker (g, end, LoopEnd::end);
}

void WaveformViewport::drawLoopMarker (juce::Graphics& g, int x, LoopEnd which) const
{
    const auto isStart = which == LoopEnd::start;
    const auto inwards = [&] (float distance) { return (float) x + (isStart ? distance : -distance); };

    juce::Path flag;
    flag.startNewSubPath (inwards (0.0f), 4.0f);
    flag.lineTo (inwards (10.0f), 4.0f);
    flag.lineTo (inwards (18.0f), 14.0f);
    flag.lineTo (inwards (10.0f), 24.0f);
    flag.lineTo (inwards (0.0f), 24.0f);
    flag.closeSubPath();

    g.setColour (isStart ? juce::Colour (0, 220, 100) : juce::Colour (255, 100, 100));
    g.fillRect (x - 1, 0, 2, getHeight());
    g.fillPath (flag);

    g.setColour (juce::Colours::black);
    g.setFont (10.0f);
    g.drawText (isStart ? "S" : "E", isStart ? x + 2 : x - 8, 6, 8, 16, juce::Justification::centred, false);
}

void WaveformViewport::drawGrid (juce::Graphics& g) const
{
    constexpr int narrowestSecond = 4; // pixels; closer lines would only tint the picture
    g.setColour (waveformColour.withAlpha (0.1f));

    if (frameToPixel (sampleRate) - frameToPixel (0.0) >= narrowestSecond)
        for (auto frame = 0.0; frame < numFrames; frame += sampleRate)
            g.fillRect (frameToPixel (frame), 0, 1, getHeight());

    g.fillRect (0, getHeight() / 2, getWidth(), 1);
}

//==============================================================================
void WaveformViewport::mouseMove (const juce::MouseEvent& event)
{
    setMouseCursor (findMarkerAt (event.x).has_value() ? juce::MouseCursor::LeftRightResizeCursor : juce::MouseCursor::NormalCursor);
}

void WaveformViewport::mouseDown (const juce::MouseEvent& event)
{
    draggedMarker = findMarkerAt (event.x);

    if (draggedMarker.has_value())
        juce::NullCheckedInvocation::invoke (onMarkerGrabbed);
    else if (event.mods.isMiddleButtonDown())
        offsetAtPress = viewOffset;
}

void WaveformViewport::mouseDrag (const juce::MouseEvent& event)
{
    if (draggedMarker.has_value())
        juce::NullCheckedInvocation::invoke (onMarkerMoved, *draggedMarker,
                                             juce::roundToInt (juce::jlimit (0.0, 1.0, pixelToShare (event.x)) * numFrames));
    else if (offsetAtPress.has_value())
        setViewOffset (*offsetAtPress - event.getDistanceFromDragStartX());
}

void WaveformViewport::mouseUp (const juce::MouseEvent& event)
{
    offsetAtPress.reset();

    if (const auto marker = std::exchange (draggedMarker, std::nullopt))
        juce::NullCheckedInvocation::invoke (onMarkerReleased, *marker, event.mods.isShiftDown());
}

void WaveformViewport::mouseWheelMove (const juce::MouseEvent& event, const juce::MouseWheelDetails& wheel)
{
    const auto withShift = event.mods.isShiftDown();

    // Some systems turn the wheel sideways while Shift is held, and most mice can't turn it sideways at all
    const auto turn = std::abs (wheel.deltaX) > std::abs (wheel.deltaY) ? wheel.deltaX : wheel.deltaY;

    if (! withShift)
        return setViewOffset (viewOffset - (int) (turn * 100.0f));

    const auto underMouse = pixelToShare (event.x);
    setZoomLevel ((1.0f + turn) * zoomLevel);
    setViewOffset (juce::roundToInt (underMouse * getZoomedWidth()) - event.x);
}
