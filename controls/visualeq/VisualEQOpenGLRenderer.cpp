#include "controls/visualeq/VisualEQOpenGLRenderer.h"

namespace Vantrel::GUI
{

using namespace juce::gl;

VisualEQOpenGLRenderer::VisualEQOpenGLRenderer (juce::OpenGLContext& contextToDrawIn) : context (contextToDrawIn) {}

void VisualEQOpenGLRenderer::show (std::vector<VisualEQPicture::Vertex> triangles, juce::Colour background)
{
    const juce::ScopedLock lock (pictureLock);
    newest.swap (triangles);
    backgroundColour = background;
}

void VisualEQOpenGLRenderer::newOpenGLContextCreated()
{
    program = std::make_unique<juce::OpenGLShaderProgram> (context);

    const auto isReady = program->addVertexShader (juce::OpenGLHelpers::translateVertexShaderToV3 (R"(
                             attribute vec2 position;
                             attribute vec4 colour;
                             varying vec4 pointColour;

                             void main()
                             {
                                 pointColour = colour;
                                 gl_Position = vec4 (position, 0.0, 1.0);
                             })"))
                      && program->addFragmentShader (juce::OpenGLHelpers::translateFragmentShaderToV3 (R"(
                             varying vec4 pointColour;

                             void main()
                             {
                                 gl_FragColor = pointColour;
                             })"))
                      && program->link();

    if (isReady)
        glGenBuffers (1, &vertexBuffer);

    state = isReady ? State::drawing : State::failed;
}

void VisualEQOpenGLRenderer::openGLContextClosing()
{
    if (vertexBuffer != 0)
        glDeleteBuffers (1, &vertexBuffer);

    vertexBuffer = 0;
    program.reset();
    state = State::noContext;
}

void VisualEQOpenGLRenderer::renderOpenGL()
{
    if (state != State::drawing)
        return;

    GLsizei numVertices = 0;
    juce::Colour background;
    glBindBuffer (GL_ARRAY_BUFFER, vertexBuffer);

    {
        const juce::ScopedLock lock (pictureLock);
        numVertices = (GLsizei) newest.size();
        background = backgroundColour;
        glBufferData (GL_ARRAY_BUFFER, (GLsizeiptr) (newest.size() * sizeof (VisualEQPicture::Vertex)), newest.data(), GL_STREAM_DRAW);
    }

    juce::OpenGLHelpers::clear (background.withAlpha (1.0f));
    glEnable (GL_BLEND);
    glBlendFunc (GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);

    program->use();
    const juce::OpenGLShaderProgram::Attribute position (*program, "position"), colour (*program, "colour");
    const auto enable = [] (const auto& attribute, GLint numValues, size_t offset)
    {
        glVertexAttribPointer (attribute.attributeID, numValues, GL_FLOAT, GL_FALSE, sizeof (VisualEQPicture::Vertex),
                               reinterpret_cast<const void*> (offset));
        glEnableVertexAttribArray (attribute.attributeID);
    };

    enable (position, 2, offsetof (VisualEQPicture::Vertex, x));
    enable (colour, 4, offsetof (VisualEQPicture::Vertex, red));
    glDrawArrays (GL_TRIANGLES, 0, numVertices);

    glDisableVertexAttribArray (position.attributeID);
    glDisableVertexAttribArray (colour.attributeID);
    glBindBuffer (GL_ARRAY_BUFFER, 0);
    glDisable (GL_BLEND);
}

} // namespace Vantrel::GUI
