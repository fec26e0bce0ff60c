#include "controls/Artwork.h"

namespace
{
    constexpr juce::uint8 leastVisibleAlpha = 9; // softer pixels are leftovers of an eraser
}

juce::Rectangle<int> Artwork::getOpaqueBounds (const juce::Image& image)
{
    return getOpaqueFrameBounds (image, image.getHeight());
}

juce::Rectangle<int> Artwork::getOpaqueFrameBounds (const juce::Image& filmStrip, int frameHeight)
{
    const juce::Rectangle<int> wholeFrame (filmStrip.getWidth(), frameHeight);

    if (! filmStrip.isValid() || ! filmStrip.hasAlphaChannel() || frameHeight < 1)
        return wholeFrame;

    const juce::Image::BitmapData pixels (filmStrip, juce::Image::BitmapData::readOnly);
    const auto alphaOffset = filmStrip.getFormat() == juce::Image::ARGB ? (int) juce::PixelARGB::indexA : 0;
    int left = filmStrip.getWidth(), right = -1, top = frameHeight, bottom = -1;

    for (int y = 0; y < pixels.height; ++y)
    {
        const auto* alpha = pixels.getLinePointer (y) + alphaOffset;
        int first = 0, last = pixels.width - 1;

        while (first <= last && alpha[first * pixels.pixelStride] < leastVisibleAlpha)
            ++first;

        if (first > last)
            continue;

        while (alpha[last * pixels.pixelStride] < leastVisibleAlpha)
            --last;

        left = juce::jmin (left, first);
        right = juce::jmax (right, last);
        top = juce::jmin (top, y % frameHeight);
        bottom = juce::jmax (bottom, y % frameHeight);
    }

    return right < 0 ? wholeFrame : juce::Rectangle<int>::leftTopRightBottom (left, top, right + 1, bottom + 1);
}

void Artwork::trimSharedTransparentPadding (juce::Image& first, juce::Image& second)
{
    const auto firstBox = getOpaqueBounds (first), secondBox = getOpaqueBounds (second);
    const auto shared = secondBox.isEmpty() ? firstBox : firstBox.isEmpty() ? secondBox : firstBox.getUnion (secondBox);
    const auto firstClip = shared.getIntersection (first.getBounds()), secondClip = shared.getIntersection (second.getBounds());

    if (firstClip.isEmpty() || secondClip.isEmpty())
        return;

    first = first.getClippedImage (firstClip);
    second = second.getClippedImage (secondClip);
}

void Artwork::applyOpacity (juce::Image& image, float opacity)
{
    if (opacity >= 1.0f || ! image.isValid())
        return;

    image = image.convertedToFormat (juce::Image::ARGB); // a photo has no alpha channel to dim
    image.duplicateIfShared();
    image.multiplyAllAlphas (juce::jmax (0.0f, opacity));
}
