#include "controls/visualeq/VisualEQPicture.h"

namespace Vantrel::GUI
{

namespace
{
    using Point = juce::Point<float>;

    /** Collects triangles given in pixels of the component. */
    class Triangles
    {
    public:
        explicit Triangles (Point viewSize) : size (viewSize) {}

        void addFourSided (Point a, juce::Colour colourA, Point b, juce::Colour colourB,
                           Point c, juce::Colour colourC, Point d, juce::Colour colourD)
        {
            for (auto [point, colour] : { std::pair { a, colourA }, { b, colourB }, { c, colourC },
                                          { a, colourA }, { c, colourC }, { d, colourD } })
                add (point, colour);
        }

        /** Fades out over one pixel on either side. */
        void addLine (const std::vector<Point>& points, float thickness, juce::Colour colour)
        {
            const auto solid = juce::jmax (0.0f, thickness * 0.5f - 0.5f), soft = thickness * 0.5f + 0.5f;
            const auto clear = colour.withAlpha (0.0f);

            for (size_t i = 1; i < points.size(); ++i)
            {
                const auto a = points[i - 1], b = points[i];
                const auto acrossA = getAcross (points, i, i - 1), acrossB = getAcross (points, i, i + 1);

                addFourSided (a - acrossA * soft, clear, b - acrossB * soft, clear, b - acrossB * solid, colour,
                              a - acrossA * solid, colour);
                addFourSided (a - acrossA * solid, colour, b - acrossB * solid, colour, b + acrossB * solid, colour,
                              a + acrossA * solid, colour);
                addFourSided (a + acrossA * solid, colour, b + acrossB * solid, colour, b + acrossB * soft, clear,
                              a + acrossA * soft, clear);
            }
        }

        void addDisc (Point centre, float radius, juce::Colour colour)
        {
            constexpr int numSides = 32;
            const auto clear = colour.withAlpha (0.0f);
            const auto corner = [&] (int side, float distance)
            {
                return centre.getPointOnCircumference (distance, juce::MathConstants<float>::twoPi * (float) side / (float) numSides);
            };

            for (int side = 0; side < numSides; ++side)
            {
                const auto a = corner (side, radius - 0.5f), b = corner (side + 1, radius - 0.5f);
                add (centre, colour);
                add (a, colour);
                add (b, colour);
                addFourSided (a, colour, b, colour, corner (side + 1, radius + 0.5f), clear, corner (side, radius + 0.5f), clear);
            }
        }

        std::vector<VisualEQPicture::Vertex> vertices;

    private:
        void add (Point point, juce::Colour colour)
        {
            vertices.push_back ({ 2.0f * point.x / size.x - 1.0f, 1.0f - 2.0f * point.y / size.y,
                                  colour.getFloatRed(), colour.getFloatGreen(), colour.getFloatBlue(), colour.getFloatAlpha() });
        }

        /** A vector of length one to the side of the segment that ends at this point. */
        static Point getNormal (const std::vector<Point>& points, size_t segment)
        {
            const auto along = points[segment] - points[segment - 1];
            const auto length = along.getDistanceFromOrigin();
            return length > 1.0e-4f ? Point { -along.y / length, along.x / length } : Point { 0.0f, 1.0f };
        }

        /** Where a segment's corners lie on the side of its neighbour: in a gentle bend both share them, a spike is left open. */
        static Point getAcross (const std::vector<Point>& points, size_t segment, size_t neighbour)
        {
            const auto own = getNormal (points, segment);

            if (neighbour == 0 || neighbour >= points.size())
                return own;

            const auto sum = own + getNormal (points, neighbour);
            const auto squared = sum.getDotProduct (sum);
            return squared > 1.5f ? sum * (2.0f / squared) : own;
        }

        Point size;
    };
}

std::vector<VisualEQPicture::Vertex> VisualEQPicture::createTriangles() const
{
    if (size.x < 1.0f || size.y < 1.0f)
        return {};

    Triangles triangles (size);
    const VisualEQPlot plot (plotArea, options);

    const auto toPoints = [&] (const Levels& levels, float (VisualEQPlot::*toY) (float) const noexcept)
    {
        std::vector<Point> points;
        points.reserve (numPoints);

        for (int i = 0; i < numPoints; ++i)
            points.push_back ({ plot.frequencyToX (getFrequency (i)), (plot.*toY) (levels[(size_t) i]) });

        return points;
    };

    /** Between the curve and a level line; the colour is that of the height. */
    const auto fillTo = [&] (float baseline, const std::vector<Point>& points, const std::function<juce::Colour (float)>& colourAt)
    {
        const auto atBaseline = colourAt (baseline);

        for (size_t i = 1; i < points.size(); ++i)
            triangles.addFourSided (points[i - 1], colourAt (points[i - 1].y), points[i], colourAt (points[i].y),
                                    { points[i].x, baseline }, atBaseline, { points[i - 1].x, baseline }, atBaseline);
    };

    if (options.showGrid)
    {
        for (auto frequency : visualEQGridFrequencies)
            if (frequency >= options.minFrequency && frequency <= options.maxFrequency)
                triangles.addLine ({ { plot.frequencyToX (frequency), 0.0f }, { plot.frequencyToX (frequency), size.y } },
                                   1.0f, options.gridColor);

        for (auto db = options.minDb; db <= options.maxDb; db += 6.0f)
            triangles.addLine ({ { 0.0f, plot.dbToY (db) }, { size.x, plot.dbToY (db) } }, 1.0f, options.gridColor);
    }

    if (spectrum.has_value())
    {
        const auto points = toPoints (*spectrum, &VisualEQPlot::spectrumToY);
        triangles.addLine (points, 2.0f, options.spectrumColor.withAlpha (options.spectrumOpacity));
        fillTo (size.y, points, [&] (float) { return options.spectrumFillColor.withAlpha (options.spectrumOpacity * 0.5f); });
    }

    if (response.has_value())
    {
        const auto points = toPoints (*response, &VisualEQPlot::dbToY);

        if (options.enableGradient)
        {
            const auto zeroY = plot.dbToY (0.0f);

            fillTo (zeroY, points, [&] (float y)
            {
                const auto depth = juce::jlimit (0.0f, 1.0f, (y - plotArea.getY()) / juce::jmax (1.0f, zeroY - plotArea.getY()));
                const auto alpha = juce::jmap (depth, options.gradientTopColor.getFloatAlpha(),
                                               options.gradientBottomColor.getFloatAlpha());
                return (depth < 1.0f ? options.gradientTopColor : options.gradientBottomColor).withAlpha (alpha * options.gradientOpacity);
            });
        }

        if (options.enableGlow)
        {
            for (auto [width, share] : { std::pair { 14.5f, 0.2f }, { 11.5f, 0.4f }, { 8.5f, 0.6f }, { 5.5f, 0.8f } })
            {
                const auto intensity = juce::jlimit (0.0f, 1.0f, options.glowIntensity * share);
                triangles.addLine (points, width, options.glowColor.withMultipliedAlpha (intensity));
            }
        }

        triangles.addLine (points, 2.5f, options.curveColor.withAlpha (1.0f));
    }

    for (auto band : bands)
    {
        constexpr auto radius = 8.0f;
        const Point centre (plot.frequencyToX (band.x), plot.dbToY (band.y));

        if (options.enableGlow)
            triangles.addDisc (centre, 2.0f * radius, options.nodeActiveColor.withAlpha (0.3f));

        triangles.addDisc (centre, radius + 1.0f, options.backgroundColor.withAlpha (1.0f));
        triangles.addDisc (centre, radius - 1.0f, options.nodeColor.withAlpha (1.0f));
    }

    return std::move (triangles.vertices);
}

} // namespace Vantrel::GUI
