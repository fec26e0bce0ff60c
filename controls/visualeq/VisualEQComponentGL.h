#pragma once

#include "controls/visualeq/VisualEQComponent.h"
#include "controls/visualeq/VisualEQOpenGLRenderer.h"

namespace Vantrel::GUI
{

/** The Visual EQ view, drawn by the graphics card on request. Where that is not to be had it stays the painted one. */
class VisualEQComponentGL : public VisualEQComponent
{
public:
    VisualEQComponentGL() = default;
    ~VisualEQComponentGL() override;

    void setUseOpenGL (bool);

    /** True once frames come from the graphics card. */
    bool isDrawnByOpenGL() const noexcept    { return renderer.getState() == VisualEQOpenGLRenderer::State::drawing; }

    void mouseDrag (const juce::MouseEvent&) override;

private:
    void timerCallback() override;
    void updatePicture();

    juce::OpenGLContext openGLContext;
    VisualEQOpenGLRenderer renderer { openGLContext };
    VisualEQPicture shown;
    bool useOpenGL = false;
    int ticksWithoutFrame = 0;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (VisualEQComponentGL)
};

} // namespace Vantrel::GUI
