#include "controls/PicturePainter.h"

namespace
{
    /** The mean of all pixels that fall onto each new one; sizes must not grow. */
    juce::Image reduceByArea (const juce::Image& source, int width, int height)
    {
        const auto original = source.convertedToFormat (juce::Image::ARGB);
        juce::Image result (juce::Image::ARGB, width, height, false, juce::SoftwareImageType());
        const juce::Image::BitmapData from (original, juce::Image::BitmapData::readOnly);
        juce::Image::BitmapData to (result, juce::Image::BitmapData::writeOnly);

        const auto columnScale = (float) from.width / (float) width, rowScale = (float) from.height / (float) height;
        std::vector<float> sums ((size_t) width * 4);

        for (int y = 0; y < height; ++y)
        {
            const auto top = (float) y * rowScale, bottom = juce::jmin ((float) from.height, top + rowScale);
            std::fill (sums.begin(), sums.end(), 0.0f);

            for (int row = (int) top; row < from.height && (float) row < bottom; ++row)
            {
                const auto rowShare = juce::jmin (bottom, (float) row + 1.0f) - juce::jmax (top, (float) row);
                const auto* line = from.getLinePointer (row);

                for (int x = 0; x < width; ++x)
                {
                    const auto left = (float) x * columnScale, right = juce::jmin ((float) from.width, left + columnScale);
                    auto* sum = sums.data() + x * 4;

                    for (int column = (int) left; column < from.width && (float) column < right; ++column)
                    {
                        const auto share = rowShare * (juce::jmin (right, (float) column + 1.0f) - juce::jmax (left, (float) column));
                        const auto* pixel = line + column * from.pixelStride;

                        for (int channel = 0; channel < 4; ++channel)
                            sum[channel] += share * (float) pixel[channel];
                    }
                }
            }

            auto* line = to.getLinePointer (y);
            const auto scale = 1.0f / (columnScale * rowScale);

            for (int i = 0; i < width * 4; ++i)
                line[i] = (juce::uint8) juce::jmin (255.0f, sums[(size_t) i] * scale + 0.5f);
        }

        return result;
    }
}

void PicturePainter::draw (juce::Graphics& g, const juce::Image& image, juce::Rectangle<int> area)
{
    draw (g, image, image.getBounds(), area);
}

void PicturePainter::draw (juce::Graphics& g, const juce::Image& image, juce::Rectangle<int> source, juce::Rectangle<int> area)
{
    source = source.getIntersection (image.getBounds());

    if (source.isEmpty() || area.isEmpty())
        return;

    const auto pixelScale = g.getInternalContext().getPhysicalPixelScaleFactor();
    const auto width = juce::jmax (1, juce::roundToInt ((float) area.getWidth() * pixelScale));
    const auto height = juce::jmax (1, juce::roundToInt ((float) area.getHeight() * pixelScale));

    if (width >= source.getWidth() || height >= source.getHeight())
    {
        g.drawImage (image, area.getX(), area.getY(), area.getWidth(), area.getHeight(),
                     source.getX(), source.getY(), source.getWidth(), source.getHeight());
        return;
    }

    if (reducedSource != source || reduced.getWidth() != width || reduced.getHeight() != height)
    {
        reduced = reduceByArea (image.getClippedImage (source), width, height);
        reducedSource = source;
    }

    g.drawImage (reduced, area.getX(), area.getY(), area.getWidth(), area.getHeight(), 0, 0, width, height);
}
