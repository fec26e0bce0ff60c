/*
 * Shrinks a picture to the physical pixels that it will cover and keeps the result for later
 * paints. Pictures are halved for as long as that divides evenly, then brought to the final size
 * by weighted sums, first over rows and then over columns. Enlarging in either direction is left
 * to the framework. The kept copy is recognised by source rectangle and size, not by the image, so
 * one painter has to stay with one picture.
 */
#include "controls/PicturePainter.h"

namespace
{
    /** Calls work (index, share) for each of the old pixels that a new one covers wholly or in part. */
    template <typename Work>
    void forEachShare (float start, float length, int numPixels, Work&& work)
    {
        // The limit keeps rounding errors in start + length from reaching past the last pixel.
        // When 3 pixels become 2, the second new one starts at 1.5 with length 1.5: old pixel 1
        // counts with 0.5 and pixel 2 with 1.
        const auto end = juce::jmin ((float) numPixels, start + length);

        for (int i = (int) start; (float) i < end; ++i)
            work (i, juce::jmin (end, (float) i + 1.0f) - juce::jmax (start, (float) i));
    }

    /** Each new pixel is the mean of two in the upper and two in the lower line, with two channels summed at a time. */
    void averageLines (const juce::uint32* upper, const juce::uint32* lower, juce::uint32* result, size_t width)
    {
        // Each sum holds two channels with eight spare bits above each. Four times 255 plus 2 is
        // 1022, which fits in ten bits, so no channel runs into the other. The added 2 rounds to
        // nearest: 1, 2, 2 and 2 give 9, and 9 >> 2 is 2.
        constexpr juce::uint32 mask = 0x00ff00ff, rounding = 0x00020002;

        for (size_t x = 0; x < width; ++x)
        {
            const auto a = upper[2 * x], b = upper[2 * x + 1], c = lower[2 * x], d = lower[2 * x + 1];
            const auto even = (a & mask) + (b & mask) + (c & mask) + (d & mask) + rounding;
            const auto odd = ((a >> 8) & mask) + ((b >> 8) & mask) + ((c >> 8) & mask) + ((d >> 8) & mask) + rounding;
            // The odd channels were moved down by 8 and still need dividing by four, so one shift
            // up by 6 does both. The masks remove the fraction bits that slip into a neighbouring
            // channel.
            result[x] = ((even >> 2) & mask) | ((odd << 6) & ~mask);
        }
    }

    /** Pixels with alpha, whatever the picture holds. */
    const juce::uint32* getLine (const juce::Image::BitmapData& data, int y, std::vector<juce::uint32>& converted)
    {
        if (data.pixelFormat == juce::Image::ARGB)
            return reinterpret_cast<const juce::uint32*> (data.getLinePointer (y));

        const auto* pixels = reinterpret_cast<const juce::PixelRGB*> (data.getLinePointer (y));
        // The returned pointer leads into this buffer, so it holds until the caller uses the same
        // buffer for another line.
        converted.resize ((size_t) data.width);
        std::transform (pixels, pixels + data.width, converted.begin(), [] (const auto& pixel) { return pixel.getNativeARGB(); });
        return converted.data();
    }

    /** Exact and many times as fast as the general way below. The picture is ARGB or RGB. */
    juce::Image reduceByHalf (const juce::Image& source)
    {
        juce::Image result (juce::Image::ARGB, source.getWidth() / 2, source.getHeight() / 2, false, juce::SoftwareImageType());
        const juce::Image::BitmapData from (source, juce::Image::BitmapData::readOnly);
        juce::Image::BitmapData to (result, juce::Image::BitmapData::writeOnly);
        // One buffer for each line, as a shared one would have the upper line overwritten by the
        // lower before they are averaged.
        std::vector<juce::uint32> upper, lower;

        for (int y = 0; y < to.height; ++y)
            averageLines (getLine (from, 2 * y, upper), getLine (from, 2 * y + 1, lower),
                          reinterpret_cast<juce::uint32*> (to.getLinePointer (y)), (size_t) to.width);

        return result;
    }

    /** The mean of all pixels that fall onto each new one; sizes must not grow. */
    juce::Image reduceByArea (const juce::Image& source, int width, int height)
    {
        // getLine reads ARGB and RGB, so a picture of another format has to be converted before it
        // is halved.
        auto original = source.getFormat() == juce::Image::RGB ? source : source.convertedToFormat (juce::Image::ARGB);

        // Stops before a side would fall below its target or an odd line would be lost. A square
        // of 1024 that goes to 200 is halved to 512 and 256; the rest is done below.
        while (original.getWidth() % 2 == 0 && original.getHeight() % 2 == 0
                && original.getWidth() >= 2 * width && original.getHeight() >= 2 * height)
            original = reduceByHalf (original);

        original = original.convertedToFormat (juce::Image::ARGB); // after that: a large picture takes long

        if (original.getWidth() == width && original.getHeight() == height)
            return original;

        juce::Image result (juce::Image::ARGB, width, height, false, juce::SoftwareImageType());
        const juce::Image::BitmapData from (original, juce::Image::BitmapData::readOnly);
        juce::Image::BitmapData to (result, juce::Image::BitmapData::writeOnly);

        const auto columnScale = (float) from.width / (float) width, rowScale = (float) from.height / (float) height;
        constexpr int numChannels = 4;
        // Holds one line of the original's width, four channels to a pixel, into which the rows of
        // one new line are added up.
        std::vector<float> rowSums ((size_t) (from.width * numChannels));

        for (int y = 0; y < height; ++y)
        {
            // Rows first: a plain loop over neighbouring numbers, which the compiler makes parallel.
            std::fill (rowSums.begin(), rowSums.end(), 0.0f);

            forEachShare ((float) y * rowScale, rowScale, from.height, [&] (int row, float share)
            {
                const auto* line = from.getLinePointer (row);

                for (size_t i = 0; i < rowSums.size(); ++i)
                    rowSums[i] += share * (float) line[i];
            });

            auto* pixel = to.getLinePointer (y);
            // The shares of one new pixel add up to this area, 2.25 for a scale of 1.5 each way,
            // so dividing by it gives the mean.
            const auto scale = 1.0f / (columnScale * rowScale);

            for (int x = 0; x < width; ++x, pixel += numChannels)
            {
                std::array<float, numChannels> sums {};

                forEachShare ((float) x * columnScale, columnScale, from.width, [&] (int column, float share)
                {
                    for (int channel = 0; channel < numChannels; ++channel)
                        sums[(size_t) channel] += share * rowSums[(size_t) (column * numChannels + channel)];
                });

                // Adding 0.5 rounds to nearest, and the limit keeps a full channel from wrapping
                // round to 0.
                for (int channel = 0; channel < numChannels; ++channel)
                    pixel[channel] = (juce::uint8) juce::jmin (255.0f, sums[(size_t) channel] * scale + 0.5f);
            }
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

    // Sizes are counted in physical pixels: at a scale of 2, an area 50 wide gets a copy 100 wide,
    // which keeps the detail that the screen can show.
    const auto pixelScale = g.getInternalContext().getPhysicalPixelScaleFactor();
    const auto width = juce::jmax (1, juce::roundToInt ((float) area.getWidth() * pixelScale));
    const auto height = juce::jmax (1, juce::roundToInt ((float) area.getHeight() * pixelScale));

    if (width >= source.getWidth() || height >= source.getHeight())
    {
        g.drawImage (image, area.getX(), area.getY(), area.getWidth(), area.getHeight(),
                     source.getX(), source.getY(), source.getWidth(), source.getHeight());
        return;
    }

    // reducedSource starts out empty and source can't be empty here, so the first draw always
    // makes the copy.
    if (reducedSource != source || reduced.getWidth() != width || reduced.getHeight() != height)
    {
        reduced = reduceByArea (image.getClippedImage (source), width, height);
        reducedSource = source;
    }

    g.drawImage (reduced, area.getX(), area.getY(), area.getWidth(), area.getHeight(), 0, 0, width, height);
}
