#include "controls/visualeq/VisualEQComponentGL.h"

#include "controls/visualeq/OpenGLSupport.h"

namespace Vantrel::GUI
{

VisualEQComponentGL::~VisualEQComponentGL()
{
    openGLContext.detach(); // before anything that its thread draws from goes
}

void VisualEQComponentGL::setUseOpenGL (bool shouldUse)
{
    if (std::exchange (useOpenGL, shouldUse) == shouldUse)
        return;

    if (! shouldUse)
    {
        openGLContext.detach();
        repaint();
        return;
    }

    if (! canAttachOpenGL())
        return;

    shown = {};
    ticksWithoutFrame = 0;
    updatePicture();
    openGLContext.setRenderer (&renderer);
    openGLContext.setContinuousRepainting (false); // updatePicture asks for a frame when there is something new
    openGLContext.setComponentPaintingEnabled (false);
    openGLContext.attachTo (*this);
}

void VisualEQComponentGL::timerCallback()
{
    if (! openGLContext.isAttached())
    {
        VisualEQComponent::timerCallback(); // the framework paints the view while no context covers it
        return;
    }

    constexpr int patience = 150; // ticks: five seconds
    const auto state = renderer.getState();
    ticksWithoutFrame = state == VisualEQOpenGLRenderer::State::noContext ? ticksWithoutFrame + 1 : 0;

    if (state == VisualEQOpenGLRenderer::State::failed || ticksWithoutFrame > patience)
    {
        openGLContext.detach();
        repaint();
        return;
    }

    followBands();
    updatePicture();
}

void VisualEQComponentGL::mouseDrag (const juce::MouseEvent& event)
{
    VisualEQComponent::mouseDrag (event);

    if (openGLContext.isAttached())
        updatePicture();
}

void VisualEQComponentGL::updatePicture()
{
    static const auto frequencies = []
    {
        VisualEQPicture::Levels values;

        for (int i = 0; i < VisualEQPicture::numPoints; ++i)
            values[(size_t) i] = VisualEQPicture::getFrequency (i);

        return values;
    }();

    VisualEQPicture picture { getOptions(), getPlot().area, getLocalBounds().getBottomRight().toFloat(), {}, {}, {} };

    if (getOptions().showSpectrum && postAnalyzer != nullptr)
        picture.spectrum = readSpectrum (*postAnalyzer, frequencies);

    if (parametricEQ != nullptr && ! parametricEQ->bands.empty())
    {
        parametricEQ->getFrequencyResponse (picture.response.emplace().data(), frequencies.data(), (int) frequencies.size());

        for (const auto& band : parametricEQ->bands)
            picture.bands.push_back ({ band.frequency, band.gain });
    }

    if (picture == shown)
        return;

    shown = std::move (picture);
    renderer.show (shown.createTriangles(), shown.options.backgroundColor);
    openGLContext.triggerRepaint();
}

} // namespace Vantrel::GUI
