#pragma once

#include "controls/visualeq/VisualEQPlot.h"

namespace Vantrel::GUI
{

/** What one frame of the OpenGL view shows. */
struct VisualEQPicture
{
    static constexpr int numPoints = 512;
    using Levels = std::array<float, numPoints>; // dB at getFrequency (0...511)

    static float getFrequency (int point) noexcept    { return 20.0f * std::pow (1000.0f, (float) point / (float) (numPoints - 1)); }

    /** A corner of a triangle, ready for the graphics card. */
    struct Vertex
    {
        float x, y; // -1 to 1, y upwards
        float red, green, blue, alpha;
    };

    /** Three vertices a triangle, to be drawn in this order. Edges are soft, so no multisampling is needed. */
    std::vector<Vertex> createTriangles() const;

    bool operator== (const VisualEQPicture&) const = default;

    VisualEQOptions options;
    juce::Rectangle<float> plotArea;
    juce::Point<float> size; // of the view, in pixels of the component
    std::optional<Levels> spectrum, response;
    std::vector<juce::Point<float>> bands; // Hz and dB
};

} // namespace Vantrel::GUI
