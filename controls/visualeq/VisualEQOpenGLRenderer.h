#pragma once

#include "controls/visualeq/VisualEQPicture.h"

namespace Vantrel::GUI
{

/** Draws the newest picture whenever its context asks. It never touches the view itself: that lives on the message thread. */
class VisualEQOpenGLRenderer final : public juce::OpenGLRenderer
{
public:
    explicit VisualEQOpenGLRenderer (juce::OpenGLContext&);

    /** Message thread. */
    void show (std::vector<VisualEQPicture::Vertex> triangles, juce::Colour background);

    enum class State { noContext, drawing, failed };
    State getState() const noexcept    { return state; }

    // On the context's thread, except that the message thread closes it.
    void newOpenGLContextCreated() override;
    void renderOpenGL() override;
    void openGLContextClosing() override;

private:
    juce::OpenGLContext& context;
    std::atomic<State> state { State::noContext };

    juce::CriticalSection pictureLock;
    std::vector<VisualEQPicture::Vertex> newest;
    juce::Colour backgroundColour = juce::Colours::black;

    std::unique_ptr<juce::OpenGLShaderProgram> program;
    GLuint vertexBuffer = 0;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (VisualEQOpenGLRenderer)
};

} // namespace Vantrel::GUI
